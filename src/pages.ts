// Every page of the app, by room, with its window settings. A page's file is `src/<room>/<path>.vue`.
// Beside each stands what its header says. In brackets is what users call it, where the header says less.
import type { PageTable, WindowSettings } from '@/shell'

/** The keys that the query of a link to a record may have. */
const RECORD = ['ca_id', 'id', 'app_id', 'type']

export const pageTable = {
  'features/home': {
    'pages/index': {}, // Quenvoro (首页、项目、工作台、我的)
    'pages/home/index': {}, // (首页)
    'pages/home/listSet': { bounce: false }, // 应用设置
    'pages/home/listDetail': { pullDown: true, reachBottomDistance: 150 }, // (待办事项、公告、报表)
    'pages/home/systemMsg': { pullDown: true }, // 系统消息
  },

  'features/workbench': {
    'pages/workbench/index': {}, // 工作台
    'pages/workbench/projectSwitcher': {}, // 切换项目
    'pages/workbench/indexForm': {}, // (付款申请、费用报销…: new records and their list)
    'pages/workbench/details': { lookQuery: RECORD }, // (付款申请、费用报销…: one record)
    'pages/workbench/customApplication': {}, // 常用应用设置
    'pages/workbench/worktableSet': {}, // 应用排序设置
    'pages/custom/announcement': {}, // 公告
    'pages/custom/announcementList': {}, // 公告
    'pages/workbench/noticeDetail': {}, // 公告详情
    'pages/workbench/noticeReceive': { needsMessage: true }, // 公告接收列表
  },

  'features/companies': {
    'pages/home/company': {}, // 企业切换
    'pages/home/companySet': {}, // 创建企业、企业信息修改
    'pages/home/companyJoin': { reachBottomDistance: 150 }, // 加入企业
    'pages/home/companyAppeal': {}, // 企业申诉
  },

  'features/bonds': {
    'pages/custom/bond/bondIndex': {}, // (保证金申请)
    'pages/custom/bond/bondRevise': {}, // 保证金修改
    'pages/custom/guaranteeHandle/guaranteeHandleIndex': {}, // (保函办理)
    'pages/custom/guaranteeHandle/guaranteeHandleDetail': { lookQuery: RECORD }, // 详情、修改 (保函办理)
  },

  'features/outsiders': {
    'pages/custom/h5CorrectiveReply': { openByLink: true }, // (整改回复)
    'pages/custom/h5CorrectiveSupply': {
      openByLink: true,
      leadsTo: ['pages/custom/listList2', 'pages/workbench/associationList', 'pages/workbench/choiceList'],
    }, // 已发记录 (材料供货)
  },

  'features/projects': {
    'pages/object/index': {}, // 在施项目、完工项目
    'pages/object/prjTotal': {}, // 合同签约总额、产值完成总额
    'pages/object/prjList': {}, // (工程资料、施工质量检查、投诉明细…)
    'pages/object/prjInvoiceList': {}, // 销项发票明细、材料发票明细…
    'pages/object/prjLabour': {}, // 劳务队伍
    'pages/object/prjCostdetails': {}, // 成本详情
    'pages/object/prjCapita': {}, // 资金详情、历史资金计划
    'pages/object/prjOverview': {}, // (项目: 概况、成本、资金、合同经营、材料、劳务、分包、发票)
    'pages/object/prjOutput': {}, // (累计完成产值)
  },

  'features/staff': {
    'pages/object/prjDepartment': {}, // 项目部
    'pages/object/prjDepartmentEdit': {}, // 新增人员、编辑人员
    'pages/object/prjDepartmentInfo': {}, // 人员详情
    'pages/object/prjSetting': {}, // 项目权限配置
  },

  'features/mine': {
    'pages/mine/index': {}, // 个人中心 (我的)
    'pages/mine/catalog': {}, // 通讯录
    'pages/mine/manager': {}, // 管理员
    'pages/mine/pcUrl': {}, // 管理后台
    'pages/mine/userInfoEdit': {}, // 个人资料
    'pages/mine/catalogInvite': {}, // 邀请成员
    'pages/mine/catalogInviteContacts': {}, // 手机联系人
    'pages/mine/framework': {}, // 组织架构
    'pages/mine/frameworkAdd': {}, // 增加部门、编辑部门
    'pages/mine/invitation': { openByLink: true, leadsTo: ['pages/login/register'] }, // (邀请你加入)
    'pages/workbench/personInfo': {}, // 人员详情
  },

  'features/shop': {
    'pages/mine/invoice': {}, // 续费与发票
    'pages/mine/valueAddedService/valueAddedService': {}, // 增值服务
    'pages/mine/invInfo': {}, // 开票信息管理
    'pages/mine/invoicePay': {}, // 支付订单、订单详情
    'pages/mine/invoiceRecord': { pullDown: true, reachBottomDistance: 150 }, // 全部订单
    'pages/mine/invoiceRecordBill': {}, // 申请发票
    'pages/mine/invInfoAdd': {}, // 发票信息
    'pages/mine/invoiceCart': {}, // 购物车
    'pages/mine/kwRich': { needsMessage: true }, // (方案)
    'pages/mine/invoiceDetail': {}, // 发票详情
    'pages/mine/activeList/list': { pullDown: true }, // 活动中心
    'pages/mine/activeList/myCoupons': {}, // 我的卡券
    'pages/mine/activeList/activeInfo': { needsMessage: true }, // (活动)
  },

  'features/help': {
    'pages/mine/serviceAndHelp/serviceAndHelp': {}, // 客服与帮助
    'pages/mine/serviceAndHelp/helpManual': {}, // 帮助手册
    'pages/mine/service': {}, // 客服服务
    'pages/mine/opinion': { pullDown: true, reachBottomDistance: 150 }, // 意见反馈
    'pages/mine/opinionEdit': {}, // 意见反馈
    'pages/mine/opinionMsg': {}, // (意见反馈: the reply)
    'pages/mine/manualLists': { reachBottomDistance: 150 }, // 图文介绍、视频介绍、常见问题
    'pages/mine/manualDetail': {}, // 图文介绍、视频介绍、常见问题
    'pages/mine/manualTypeLists': {}, // 图文介绍、视频介绍、常见问题
  },

  'features/approval': {
    'pages/mine/process': { pullDown: true, reachBottomDistance: 150 }, // 我的流程、回收站
    'pages/home/examine': {}, // (待办: 审批)
    'pages/workbench/approvalTemplates': {}, // 前加签、后加签、送阅、驳回、移办
    'pages/mine/approval': { pullDown: true, reachBottomDistance: 150 }, // 新成员申请
    'pages/mine/approvalBatch': {}, // 批量审批 (新成员申请)
    'pages/mine/approvalDetail': {}, // 详细信息 (新成员申请)
    'pages/mine/report': { pullDown: true, reachBottomDistance: 150 }, // 报表订阅申请
    'pages/mine/reportBatch': {}, // 批量审批 (报表订阅申请)
    'pages/mine/reportDetail': {}, // 详细信息 (报表订阅申请)
    'pages/mine/application': { pullDown: true, reachBottomDistance: 150 }, // 应用权限申请
    'pages/mine/applicationBatch': {}, // 批量审批 (应用权限申请)
    'pages/mine/applicationDetail': {}, // 详细信息 (应用权限申请)
  },

  'engines/forms': {
    'pages/workbench/choiceList': {}, // (a field's 选项)
    'pages/workbench/thinkList': {}, // (a field's 供应商、班组名称…)
    'pages/workbench/associationList': {}, // 关联组件、表单关联
    'pages/workbench/associationSelected': {}, // 已选择
    'pages/workbench/listList': { needsMessage: true }, // 表单列表
    'pages/workbench/bringbackList': {}, // 选择
    'pages/workbench/bringbackSelected': {}, // 已选择用户
    'pages/workbench/bringbackSearch': {}, // 已选择用户
    'pages/custom/listList2': { needsMessage: true }, // 新增、编辑、查看
    'pages/custom/throughPCfile': { openByLink: true }, // 附件上传
  },

  'features/invoices': {
    'pages/custom/materialinvoiceFill': {}, // 材料发票
    'pages/custom/materialinvoice': { pullDown: true, reachBottomDistance: 150, lookQuery: ['type'] }, // 材料发票
    'pages/custom/materialinvoiceList': {}, // 材料发票列表
    'pages/custom/laborinvoiceFill': {}, // 劳务发票
    'pages/custom/laborinvoice': { pullDown: true, reachBottomDistance: 150, lookQuery: ['type'] }, // 劳务发票
    'pages/custom/laborinvoiceList': {}, // 劳务发票列表
    'pages/custom/otherinvoiceFill': {}, // 其他发票
    'pages/custom/otherinvoice': { pullDown: true, reachBottomDistance: 150, lookQuery: ['type'] }, // 其他发票
    'pages/custom/otherinvoiceList': {}, // 其他发票列表
    'pages/custom/invoicePool/personal': {}, // 个人发票池
    'pages/custom/invoicePool/invoiceList': {}, // (发票池: one group)
    'pages/custom/invoicePool/invoiceInfo': {}, // 发票详情
    'pages/custom/invoicePool/project': {}, // 项目发票池
    'pages/custom/subinvoice': { pullDown: true, reachBottomDistance: 150, lookQuery: ['type'] }, // 分包发票
    'pages/custom/subinvoiceFill': {}, // 分包发票
    'pages/custom/subinvoiceList': {}, // 分包发票列表
    'pages/custom/projectincome': { lookQuery: ['type'] }, // 来款登记分组列表 (项目收入)
    'pages/custom/projectincomeList': {}, // 来款登记列表
    'pages/custom/projectincomeFill': { lookQuery: RECORD }, // 来款登记
  },

  'features/budgets': {
    'pages/custom/budgetcheck': { lookQuery: ['type'] }, // 预算监控
    'pages/custom/budgetcheckDetails': {}, // 预算监控
    'pages/custom/budgetChange/budgetChangeIndex': {}, // (预算变更)
    'pages/custom/budgetChange/budgetDetail': { lookQuery: RECORD }, // 详情、修改 (预算变更)
    'pages/custom/businessPlan/businessPlanIndex': {}, // (经营计划)
    'pages/custom/businessPlan/businessPlanDetail': { lookQuery: RECORD }, // 详情、修改 (经营计划)
  },

  'features/construction': {
    'pages/object/prjSchedule': { bounce: false }, // 本月完成比例、总完成比例 (进度上报、统计报表)
    'pages/object/prjAreaEdit': {}, // (分项: 完成进度)
    'pages/object/prjAreaList': { pullDown: true, reachBottomDistance: 150 }, // (部位)
    'pages/object/prjAddPosition': {}, // 增加部位
    'pages/object/prjAddSubProject': {}, // 新增分项
  },

  'features/imports': {
    'pages/object/oneClickImport/oneClickImport': { bounce: false }, // (一键导入)
    'pages/object/oneClickImport/components/createPosition/createPosition': {
      bounce: false,
      needsMessage: true,
    }, // 新建楼栋
  },

  'features/update': {
    'pages/custom/update/platform-upgrade-popup': { transparent: { fadeIn: 200 }, backGesture: false }, // (发现新版本)
  },

  'features/attendance': {
    'pages/custom/checkingIn': {}, // 员工打卡、统计、设置 (考勤打卡)
    'pages/custom/checkingInRule': {}, // 考勤规则
    'pages/custom/checkingInOut': {}, // 员工打卡 (外勤打卡)
    'pages/custom/checkingInStatistics': {}, // 统计
    'pages/custom/checkingInStatisticsDetails': {}, // 详情统计
    'pages/custom/checkingInTeamDetails': {}, // 详情统计
    'pages/object/prjChooseData': { needsMessage: true }, // 参加考勤人员
    'pages/object/prjDepartConfig': { needsMessage: true }, // 考勤组配置
    'pages/custom/addRepairRule': {}, // 新增补卡规则、编辑补卡规则
    'pages/custom/editShift': {}, // 新增班次、编辑班次
    'pages/custom/editGroup': {}, // 新增考勤组、编辑考勤组
    'pages/custom/setMap': {}, // 设置打卡地点
    'pages/custom/shiftGroup': {}, // 选择班次、考勤班组选择
    'pages/custom/checkingInRepair': {}, // 补卡申请、补卡修改
  },

  'features/workers': {
    'pages/object/prj_attend/index': {}, // 项目考勤管理 (班组、工时)
    'pages/object/prj_attend/components/addLaborUser': {}, // 新增工人、编辑工人信息
    'pages/object/prjLaborUser': {}, // 工人信息
    'pages/object/prj_attend/replacement': {}, // 项目补卡申请、考勤异常处理
    'pages/object/prj_attend/laborUserApprove': {}, // 项目考勤工人注册
    'pages/object/prj_attend/components/attenUserClock': {}, // 打卡明细 (工时)
  },

  'features/reports': {
    'pages/custom/statement': {}, // 报表
    'pages/home/report/report': {}, // 报表订阅
    'pages/reportForms/index': {}, // (报表)
    'pages/reportForms/ConstructionAnalysis/index': {}, // (施工分析)
    'pages/reportForms/AllReportList/index': {}, // (报表: a whole table)
  },

  'engines/charts': {
    'pages/object/prjEchartbig': { backGesture: false }, // 查看 (a chart, enlarged)
    'pages/object/blank': {}, // 查看
  },

  'engines/people': {
    'pages/object/prjChoosePerson': {}, // 选择人员
    'pages/mine/frameworkPerson': {}, // 通讯录
    'pages/mine/frameworkBringback': {}, // 选择部门
  },

  'engines/media': {
    'pages/cropper/index': { noPreload: true }, // 请裁剪掉与识别内容无关的部分
  },

  widgets: {
    'components/kw-vendor/vesko-popup/vesko-popup': { transparent: { fadeIn: 300 }, backGesture: false }, // (确认、提示)
  },

  'features/videos': {
    'pages/videoCenter/index': { bounce: false }, // 视频中心
    'pages/videoCenter/videoClassification': { reachBottomDistance: 150, bounce: false }, // 教学视频、咨询视频
    'pages/videoCenter/videoClassificationDetail': { reachBottomDistance: 150, bounce: false }, // (视频)
  },

  'features/sign-in': {
    'pages/login/index': { quit: true }, // 欢迎来到Quenvoro (登录)
    'pages/login/c-ponents/dingdingLogin': { openByLink: true, leadsTo: ['pages/index'] }, // (钉钉登录)
    'pages/login/c-ponents/enterpriseWechat/enterpriseWechat': { openByLink: true },
    'pages/login/register': {}, // 注册Quenvoro、绑定手机号、忘记密码、修改密码
    'pages/mine/setting': {}, // 设置
    'pages/mine/settingSecurity': {}, // 账号与安全
    'pages/mine/settingPhone': {}, // 修改手机号码、绑定手机号码
    'pages/mine/settingPassword': {}, // 修改密码
    'pages/mine/settingBinding': {}, // 账号绑定管理
    'pages/mine/settingAbout': {}, // 关于我们
    'pages/mine/pcOAuth': { needsMessage: true }, // 扫码结果
    'pages/login/richtext': { openByLink: true }, // Quenvoro服务协议、隐私政策 (说明)
    'pages/mine/statement': { lookQuery: ['type'] }, // 服务协议、隐私政策、版权信息…
    'pages/mine/cancelAccount/cancelAccount': {}, // 注销账号
  },
} satisfies Record<string, Record<string, WindowSettings>>

type Rooms = typeof pageTable
export type ListedPath = { [Room in keyof Rooms]: keyof Rooms[Room] }[keyof Rooms]
type None<Path extends never> = Path

/** The type error here names a page that a room's `pageTypes.ts` describes, but this table lacks. */
export type UnlistedPage = None<Exclude<keyof PageTable, ListedPath | `pages/developer/${string}`>>
