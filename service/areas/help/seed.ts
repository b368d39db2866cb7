// The manuals' texts. A link "manualKW=…" leads from one entry to another.
import type { ManualType } from '@/server/types'
import { DAY, dateText } from '../../../src/lib/time.ts'
import { DEMO_PEOPLE } from '../../people.ts'
import { sendSystemMessage } from '../../post.ts'
import { nextId, type World } from '../../world.ts'
import { sitePicture } from '../home/seed.ts'
import type { Feedback, HeldManual } from './index.ts'

/** Name, icon and description, then the titles of the entries. */
const CLASSES: Record<'1' | '2', string[][]> = {
  1: [
    [
      '账号与登录',
      'people',
      '注册、登录和安全设置',
      '用短信验证码登录',
      '更换手机号码',
      '注销账号前要知道的事',
    ],
    ['企业与成员', 'architecture', '创建企业和邀请同事', '创建一家企业', '邀请同事加入', '移交企业所有者'],
    ['工作台', 'menu', '应用的使用与排序', '把应用设为常用', '切换当前项目', '申请应用权限'],
    ['流程审批', 'stamp', '发起、审批与查询', '发起一张采购申请', '驳回之后重新提交', '加签、送阅与移办'],
    ['考勤打卡', 'time', '打卡、补卡和统计', '上下班打卡', '忘记打卡怎样补', '看懂月度统计'],
    ['材料管理', 'materials', '供货、入库与领用', '让供应商在线发货', '到货后一键入库'],
    ['票据管理', 'moneylist', '发票登记与识别', '拍照识别发票', '整理发票池'],
    ['保证金与保函', 'coin', '登记、申请与退还', '登记一笔保证金', '申请保函'],
    ['预算与成本', 'tally', '预算变更与监控', '发起预算变更', '查看预算执行'],
    ['质量与安全', 'construction', '巡检与整改', '登记一个隐患', '让责任人在线回复整改'],
    ['报表', 'plan', '订阅与查看', '订阅一张报表', '把图表放大看'],
    ['施工日志', '52', '每天的天气、人员与进度', '填写施工日志'],
  ],
  2: [
    ['新手视频', 'second', '三分钟看懂首页', '认识首页', '处理第一条待办', '在工地上拍照上传'],
    ['管理员视频', 'personnel', '企业设置与权限', '分配角色', '设计一条审批流程'],
  ],
}

const PROBLEMS: [title: string, answer: string][] = [
  ['收不到短信验证码怎么办？', '请先检查号码和拦截记录。一分钟后可以重新获取；一小时内最多五次。'],
  ['忘记密码怎么办？', '在登录页点击“忘记密码?”，通过短信验证码重新设置。'],
  ['照片上传很慢怎么办？', '上传会在后台继续，您可以先填写其他内容，提交时会等照片传完。'],
  ['怎样加入企业？', '搜索企业名称并提交申请，管理员同意后即可使用。'],
  ['为什么看不到某个应用？', '该应用可能只对管理员开放，您可以在工作台申请权限。'],
  ['提交后还能修改吗？', '在有人审批之前可以修改或作废。'],
  ['审批人休假了怎么办？', '请审批人把流程移办给同事。'],
  ['打卡位置不准怎么办？', '请到室外并打开手机的精确位置，再点击刷新。'],
  ['怎样更换当前项目？', '在工作台顶部点击项目名称。'],
  ['发票识别错了怎么办？', '识别结果可以直接修改，提交以您填写的为准。'],
  ['怎样导出报表？', '请在电脑上的管理后台导出。'],
  ['离职后数据还在吗？', '您提交的数据归企业所有，由企业保留。'],
]

const PROBLEM_TYPES = ['功能建议', '操作疑问', '数据错误', '其他']

function articleText(title: string, next: HeldManual | undefined): string {
  const link = next ? `<p>接下来可以看：<a href="manualKW=${next.id}">${next.data_name}</a></p>` : ''
  return `<p>本文介绍如何<b>${title}</b>。</p>
<img src="${sitePicture(206)}" alt="">
<ol><li>打开对应的应用；</li><li>按提示填写，带 * 的为必填项；</li><li>核对无误后提交。</li></ol>${link}`
}

function addManual(world: World, type: ManualType, classId: string, data_name: string, text = ''): void {
  const isVideo = type === '2'
  world.manuals.push({
    id: nextId(world),
    repository_id: classId,
    repository_type: type,
    data_name,
    data_describe: isVideo ? undefined : `${data_name}的步骤`,
    cover_image: isVideo ? [{ url: sitePicture((world.manuals.length * 61) % 360) }] : undefined,
    text,
  })
}

export function addFeedback(world: World, feedback: Partial<Feedback> & Pick<Feedback, 'userId'>): Feedback {
  const create_time = `${dateText(world.now())} 09:30`
  const fresh = { content: '', type: '1', image: [], phone: '13900000000', reply: '', create_time }
  const held = { id: nextId(world), ...fresh, ...feedback }
  world.feedbacks.unshift(held)
  return held
}

export function seedHelp(world: World): void {
  for (const [type, classes] of Object.entries(CLASSES)) {
    for (const [repository_name = '', icon = '', describe, ...titles] of classes) {
      const [id, repository_type] = [nextId(world), type as ManualType]
      world.manualClasses.push({ id, repository_type, icon_url: `icon-${icon}`, repository_name, describe })
      for (const title of titles) addManual(world, repository_type, id, title)
    }
  }
  const articles = world.manuals.filter(({ repository_type }) => repository_type === '1')
  articles.forEach((article, index) => (article.text = articleText(article.data_name, articles[index + 1])))
  for (const [title, answer] of PROBLEMS) addManual(world, '4', '', title, `<p>${answer}</p>`)

  world.problemTypes = PROBLEM_TYPES.map((dict_label, index) => {
    return { dict_label, dict_value: String(index + 1), is_default: index === 1 ? 'Y' : 'N' }
  })
  const { foreman, clerk } = DEMO_PEOPLE
  addFeedback(world, {
    userId: foreman.id,
    content:
      '希望施工日志可以复制前一天的内容，每天的班组和机械都差不多，重新填写一遍要花不少时间，在工地上戴着手套很不方便。',
    reply: `<p>您好，感谢您的建议。</p><p>“复制昨日日志”已经列入计划，预计在下个月的版本中上线。在此之前，您可以先在“全部申请”中打开昨天的日志对照填写，也可以请资料员在电脑上批量录入班组和机械。</p>`,
  })
  const answered = addFeedback(world, {
    userId: clerk.id,
    content: '资料能按楼栋筛选吗？',
    reply: '<p>可以，在筛选里选择<b>部位</b>即可。</p>',
  })
  sendSystemMessage(world, clerk.id, {
    title: '意见反馈回复',
    content: '您提交的意见反馈有了回复。',
    skip_id: answered.id,
    send_time: world.now() - DAY,
    url: [{ title: '查看回复', url: '/pages/mine/opinionMsg' }],
  })
}
