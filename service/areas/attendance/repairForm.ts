import {
  approvers,
  field,
  lines,
  readers,
  required,
  starterFields,
  type ServedForm,
} from '../applications/forms/fields.ts'

/** Its page brings its own inputs. Lists, messages and edit logs know the values by these fields. */
export const repairForm: ServedForm = {
  app_type: 2,
  table_field: [
    ...starterFields,
    field('Textbox', 'bukashijian', '补卡时间', required),
    field('Describe', 'bukaliyou', '补卡理由', required),
    field('File', 'tupian', '图片'),
  ],
  head: { field_main_title: '#fqr#', ...lines({ bukashijian: '补卡时间', bukaliyou: '补卡理由' }) },
  searchedBy: ['bukaliyou', 'faqirq', 'bukashijian'],
  flow: [
    approvers('repair_head', '负责人审批', { act_type: 'or', jobs: ['总经理', '项目经理'] }),
    readers('repair_reader', ['资料员']),
  ],
}
