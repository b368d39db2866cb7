// The applications in which a project's business is entered, beside those for everybody's work. Their fields bear the
// names under which the lists behind a figure show them.
import type { FormField } from '@/server/types'
import {
  approvers,
  field,
  lines,
  projectFields,
  required,
  single,
  starterFields,
  yuan,
  type ServedForm,
} from '../applications/forms/fields.ts'
import { MONEY, SITE, SUPPLIES } from '../applications/seed.ts'

export const SIDES = ['材料', '劳务', '分包'] as const

const day = (sign: string, title: string) => field('Data', sign, title, { ...required, dataType: 'date' })
const name = (sign: string, title: string) => field('Textbox', sign, title, required)
const amount = (sign: string, title: string) => field('Money', sign, title, { ...required, ...yuan })
const choice = (sign: string, title: string, options: readonly string[]) =>
  field('Choice', sign, title, { ...required, ...single([...options]) })
const side = choice('leixing', '类型', SIDES)

const pass = { finance: ['财务经理'], site: ['总经理', '项目经理'] } as const

/** A form whose card shows its first field as the title, and below it the second and third. */
function form(table_field: FormField[], by: keyof typeof pass, own: Partial<ServedForm> = {}): ServedForm {
  const [title, ...rest] = table_field.map(({ field_sign, title: label }) => [field_sign, label] as const)
  const shown = Object.fromEntries(rest.slice(0, 2))
  const node = by === 'finance' ? '财务审核' : '项目签认'
  return {
    app_type: 2,
    table_field: [...starterFields, ...projectFields(), ...table_field],
    head: { field_main_title: `#${title?.[0] ?? ''}#`, ...lines(shown) },
    searchedBy: [title?.[0] ?? '', 'faqirq'],
    flow: [approvers(`business_${by}`, node, { act_type: 'or', jobs: [...pass[by]] })],
    ...own,
  }
}

// prettier-ignore
export const BUSINESS_FORMS: [app_name: string, group: string, icon: string, describe: string, form: ServedForm][] = [
  ['施工合同', MONEY, 'contract', '与建设单位签订的合同', form([
    name('hetongmingcheng', '合同名称'), name('hetongbianhao', '合同编号'), amount('hetongjine', '合同金额'), day('qiandingriqi', '签订日期'),
  ], 'finance')],
  ['签证补充', MONEY, 'contract', '建设单位的签证与补充协议', form([
    name('shenqingyuanyin', '签证事由'), amount('shenqingjine', '申请金额'),
  ], 'finance')],
  ['劳务分包合同', MONEY, 'contract', '与班组和分包单位签订的合同', form([
    name('hetongmingcheng', '合同名称'), name('hetongbianhao', '合同编号'), amount('hetongjine', '合同金额'), choice('leixing', '类型', SIDES.slice(1)), name('duifang', '对方单位'),
  ], 'finance')],
  ['补充合同', MONEY, 'contract', '材料、劳务与分包合同的补充', form([
    name('buchonghetongmingcheng', '补充合同名称'), amount('buchongjine', '补充金额'), side, name('duifang', '对方单位'), name('hetongbianhao', '原合同编号'),
  ], 'finance')],
  ['材料入库', SUPPLIES, 'material', '进场材料的验收与入库', form([
    name('gongyingshang', '供应商'), amount('bencirukujine', '本次入库金额'), name('cangguanyuan', '仓管员'), choice('cailiaofenlei', '材料分类', ['钢材', '商品混凝土', '木材', '五金']),
  ], 'site')],
  ['劳务核量', SITE, 'labor', '班组完成工程量的核定', form([
    name('banzumingcheng', '班组名称'), amount('benciwanchengjine', '本次完成金额'), name('heliangren', '核量人'), choice('shigongleixing', '施工类型', ['钢筋', '木工', '砌筑', '架子']),
  ], 'site')],
  ['分包产值', SITE, 'project', '分包单位产值的确认', form([
    name('fenbaoshang', '分包商'), amount('querenchanzhi', '确认产值'), name('hetongmingcheng', '合同名称'), day('chanzhiqujiankaishi', '产值区间开始'), day('chanzhiqujianjieshu', '产值区间结束'),
  ], 'site', { period: ['chanzhiqujiankaishi', 'chanzhiqujianjieshu'] })],
  ['产值上报', SITE, 'project', '向建设单位上报的产值', form([
    name('jindumiaoshu', '进度描述'), amount('yuguchanzhi', '预估产值'), amount('querenchanzhi', '确认产值'), field('Num', 'dangqianjindu', '当前进度', { ...required, suffix: '%' }),
  ], 'site')],
  ['结算单', MONEY, 'fund', '与供应商、班组和分包单位的结算', form([
    name('duifang', '对方单位'), amount('jiesuanjine', '结算金额'), amount('shendingjine', '审定金额'), side, choice('jiesuanleixing', '结算类型', ['过程结算', '最终结算']),
  ], 'finance')],
  ['零星支出', MONEY, 'fund', '零星用工与零星采购', form([
    name('shenqingyuanyinjianshu', '支出事由'), amount('jineheji', '金额合计'), choice('leixing', '类型', ['零星劳务', '零星材料']), name('fuzeren', '负责人'), name('lianxidianhua', '联系电话'),
  ], 'finance')],
  ['间接费用', MONEY, 'fund', '水电、差旅与管理费用', form([
    name('shoukuanfang', '收款方'), amount('jine', '金额'), name('yongtu', '用途'),
  ], 'finance')],
  ['资金计划', MONEY, 'fund', '每月应收与应付的款项', form([
    field('Data', 'yuefen', '月份', { ...required, dataType: 'dateMonth' }), amount('benyueyingshoukuan', '本月应收款'), amount('cailiaokuan', '材料款'), amount('laowukuan', '劳务款'), amount('fenbaofei', '分包费'), amount('jianjiefei', '间接费'), field('Describe', 'beizhu', '备注'),
  ], 'finance')],
  ['开票申请', MONEY, 'invoice', '向建设单位开具的发票', form([
    name('jiafangdanwei', '甲方单位'), amount('fapiaojine', '发票金额'), amount('shuie', '税额'), choice('fapiaoleixing', '发票类型', ['增值税专用发票', '增值税普通发票']), choice('shuilv', '税率', ['9%', '6%', '3%']),
  ], 'finance')],
  ['工程资料', SITE, 'form', '图纸、报告与竣工资料的移交', form([
    name('wenjianshuoming', '文件说明'), choice('ziliaoleixing', '资料类型', ['开工报告', '招标文件', '竣工资料']), name('yijiaoren', '移交人'), day('yijiaoriqi', '移交日期'), field('File', 'yijiaowenjian', '移交文件'),
  ], 'site')],
  ['开工报告', SITE, 'form', '项目与分部工程的开工', form([
    name('qingkuangshuoming', '情况说明'), day('kaigongriqi', '开工日期'),
  ], 'site')],
  ['奖罚记录', SITE, 'notice', '班组与人员的奖励和处罚', form([
    name('jiangfaleixing', '奖罚事项'), field('Money', 'jineheji', '金额', yuan),
  ], 'site')],
  ['投诉登记', SITE, 'notice', '收到的投诉及其处理', form([
    name('tousuneirong', '投诉内容'), name('tousuren', '投诉人'), day('tousuriqi', '投诉日期'),
    field('Textbox', 'beitousuren', '整改责任人'), field('Textbox', 'beitousurendianhua', '责任人电话', { baseRules: 'phone' }),
    field('File', 'fujian', '现场照片', { onlyPictures: true }),
  ], 'site', { reply_title: '整改回复', isForOutsiders: true })],
]
