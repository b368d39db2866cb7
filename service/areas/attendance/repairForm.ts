import {
  approvers,
  field,
  hidden,
  lines,
  readers,
  starterFields,
  type ServedForm,
} from '../applications/forms/fields.ts'

const unseen = (field_sign: string) => field('Textbox', field_sign, field_sign, hidden)

/** The page brings its own inputs. Lists, messages and the flow know a card's values by these fields. */
export const repairForm: ServedForm = {
  app_type: 2,
  table_field: [
    ...starterFields,
    field('Textbox', 'bukashijian', '补卡时间'),
    field('Describe', 'bukaliyou', '补卡理由'),
    field('File', 'tupian', '图片'),
    ...['section_time', 'repair_type', 'from_type', 'number', 'shift', 'shenqingrenid', 'shenqingren'].map(
      unseen,
    ),
  ],
  head: { field_main_title: '#fqr#', ...lines({ bukashijian: '补卡时间', bukaliyou: '补卡理由' }) },
  searchedBy: [],
  flow: [
    approvers('repair_head', '负责人审批', { act_type: 'or', jobs: ['总经理', '项目经理'] }),
    readers('repair_reader', ['资料员']),
  ],
}
