// Every page of the app, by room, with its window settings. A page's file is `src/<room>/<path>.vue`.
// Two pages have a row but no file, since other pages show what they would show.
import type { PageTable, WindowSettings } from '@/shell'

/** The keys that the query of a link to a record may have. */
const RECORD = ['ca_id', 'id', 'app_id', 'type']

export const pageTable = {
  'features/home': {
    'pages/index': {},
    'pages/home/index': {},
    'pages/home/listSet': { bounce: false },
    'pages/home/listDetail': { pullDown: true, reachBottomDistance: 150 },
    'pages/home/systemMsg': { pullDown: true },
  },

  'features/workbench': {
    'pages/workbench/index': {},
    'pages/workbench/projectSwitcher': {},
    'pages/workbench/indexForm': {},
    'pages/workbench/details': { lookQuery: RECORD },
    'pages/workbench/customApplication': {},
    'pages/workbench/worktableSet': {},
    'pages/custom/announcement': {},
    'pages/custom/announcementList': {},
    'pages/workbench/noticeDetail': {},
    'pages/workbench/noticeReceive': { needsMessage: true },
  },

  'features/companies': {
    'pages/home/company': {},
    'pages/home/companySet': {},
    'pages/home/companyJoin': { reachBottomDistance: 150 },
    'pages/home/companyAppeal': {},
  },

  'features/bonds': {
    'pages/custom/bond/bondIndex': {},
    'pages/custom/bond/bondRevise': {},
    'pages/custom/guaranteeHandle/guaranteeHandleIndex': {},
    'pages/custom/guaranteeHandle/guaranteeHandleDetail': { lookQuery: RECORD },
  },

  'features/outsiders': {
    'pages/custom/h5CorrectiveReply': { openByLink: true },
    'pages/custom/h5CorrectiveSupply': {
      openByLink: true,
      leadsTo: ['pages/custom/listList2', 'pages/workbench/associationList', 'pages/workbench/choiceList'],
    },
  },

  'features/projects': {
    'pages/object/index': {},
    'pages/object/prjTotal': {},
    'pages/object/prjList': {},
    'pages/object/prjInvoiceList': {},
    'pages/object/prjLabour': {},
    'pages/object/prjCostdetails': {},
    'pages/object/prjCapita': {},
    'pages/object/prjOverview': {},
    'pages/object/prjOutput': {},
  },

  'features/staff': {
    'pages/object/prjDepartment': {},
    'pages/object/prjDepartmentEdit': {},
    'pages/object/prjDepartmentInfo': {},
    'pages/object/prjSetting': {},
  },

  'features/mine': {
    'pages/mine/index': {},
    'pages/mine/catalog': {},
    'pages/mine/manager': {},
    'pages/mine/pcUrl': {},
    'pages/mine/userInfoEdit': {},
    'pages/mine/catalogInvite': {},
    'pages/mine/catalogInviteContacts': {},
    'pages/mine/framework': {},
    'pages/mine/frameworkAdd': {},
    'pages/mine/invitation': { openByLink: true },
    'pages/workbench/personInfo': {},
  },

  'features/shop': {
    'pages/mine/invoice': {},
    'pages/mine/valueAddedService/valueAddedService': {},
    'pages/mine/invInfo': {},
    'pages/mine/invoicePay': {},
    'pages/mine/invoiceRecord': { pullDown: true, reachBottomDistance: 150 },
    'pages/mine/invoiceRecordBill': {},
    'pages/mine/invInfoAdd': {},
    'pages/mine/invoiceCart': {},
    'pages/mine/kwRich': { needsMessage: true },
    'pages/mine/invoiceDetail': {},
    'pages/mine/activeList/list': { pullDown: true },
    'pages/mine/activeList/myCoupons': {},
    'pages/mine/activeList/activeInfo': { needsMessage: true },
  },

  'features/help': {
    'pages/mine/serviceAndHelp/serviceAndHelp': {},
    'pages/mine/serviceAndHelp/helpManual': {},
    'pages/mine/service': {},
    'pages/mine/opinion': { pullDown: true, reachBottomDistance: 150 },
    'pages/mine/opinionEdit': {},
    'pages/mine/opinionMsg': {},
    'pages/mine/manualLists': { reachBottomDistance: 150 },
    'pages/mine/manualDetail': {},
    'pages/mine/manualTypeLists': {},
  },

  'features/approval': {
    'pages/mine/process': { pullDown: true, reachBottomDistance: 150 },
    'pages/home/examine': {},
    'pages/workbench/approvalTemplates': {},
    'pages/mine/approval': { pullDown: true, reachBottomDistance: 150 },
    'pages/mine/approvalBatch': {},
    'pages/mine/approvalDetail': {},
    'components/kw-private/home/processNode': {},
    'pages/mine/report': { pullDown: true, reachBottomDistance: 150 },
    'pages/mine/reportBatch': {},
    'pages/mine/reportDetail': {},
    'pages/mine/application': { pullDown: true, reachBottomDistance: 150 },
    'pages/mine/applicationBatch': {},
    'pages/mine/applicationDetail': {},
  },

  'engines/forms': {
    'pages/workbench/choiceList': {},
    'pages/workbench/thinkList': {},
    'pages/workbench/associationList': {},
    'pages/workbench/associationSelected': {},
    'pages/workbench/listList': { needsMessage: true },
    'pages/workbench/bringbackList': {},
    'pages/workbench/bringbackSelected': {},
    'pages/workbench/bringbackSearch': {},
    'pages/custom/listList2': { needsMessage: true },
    'pages/custom/throughPCfile': { openByLink: true },
  },

  'features/invoices': {
    'pages/custom/materialinvoiceFill': {},
    'pages/custom/materialinvoice': { pullDown: true, reachBottomDistance: 150, lookQuery: ['type'] },
    'pages/custom/materialinvoiceList': {},
    'pages/custom/laborinvoiceFill': {},
    'pages/custom/laborinvoice': { pullDown: true, reachBottomDistance: 150, lookQuery: ['type'] },
    'pages/custom/laborinvoiceList': {},
    'pages/custom/otherinvoiceFill': {},
    'pages/custom/otherinvoice': { pullDown: true, reachBottomDistance: 150, lookQuery: ['type'] },
    'pages/custom/otherinvoiceList': {},
    'pages/custom/invoicePool/personal': {},
    'pages/custom/invoicePool/invoiceList': {},
    'pages/custom/invoicePool/invoiceInfo': {},
    'pages/custom/invoicePool/project': {},
    'pages/custom/subinvoice': { pullDown: true, reachBottomDistance: 150, lookQuery: ['type'] },
    'pages/custom/subinvoiceFill': {},
    'pages/custom/subinvoiceList': {},
    'pages/custom/projectincome': { lookQuery: ['type'] },
    'pages/custom/projectincomeList': {},
    'pages/custom/projectincomeFill': { lookQuery: RECORD },
  },

  'features/budgets': {
    'pages/custom/budgetcheck': { lookQuery: ['type'] },
    'pages/custom/budgetcheckDetails': {},
    'pages/custom/budgetChange/budgetChangeIndex': {},
    'pages/custom/budgetChange/budgetDetail': { lookQuery: RECORD },
    'pages/custom/businessPlan/businessPlanIndex': {},
    'pages/custom/businessPlan/businessPlanDetail': { lookQuery: RECORD },
  },

  'features/construction': {
    'pages/object/prjSchedule': { bounce: false },
    'pages/object/prjAreaEdit': {},
    'pages/object/prjAreaList': { pullDown: true, reachBottomDistance: 150 },
    'pages/object/prjAddPosition': {},
    'pages/object/prjAddSubProject': {},
  },

  'features/imports': {
    'pages/object/oneClickImport/oneClickImport': { bounce: false },
    'pages/object/oneClickImport/components/createPosition/createPosition': {
      bounce: false,
      needsMessage: true,
    },
  },

  'features/update': {
    'pages/custom/update/upgrade-popup': { transparent: { fadeIn: 200 }, backGesture: false },
    'pages/custom/update/platform-upgrade-popup': { transparent: { fadeIn: 200 }, backGesture: false },
  },

  'features/attendance': {
    'pages/custom/checkingIn': {},
    'pages/custom/checkingInRule': {},
    'pages/custom/checkingInOut': {},
    'pages/custom/checkingInStatistics': {},
    'pages/custom/checkingInStatisticsDetails': {},
    'pages/custom/checkingInTeamDetails': {},
    'pages/object/prjChooseData': { needsMessage: true },
    'pages/object/prjDepartConfig': { needsMessage: true },
    'pages/custom/addRepairRule': {},
    'pages/custom/editShift': {},
    'pages/custom/editGroup': {},
    'pages/custom/setMap': {},
    'pages/custom/shiftGroup': {},
    'pages/custom/checkingInRepair': {},
  },

  'features/workers': {
    'pages/object/prj_attend/index': {},
    'pages/object/prj_attend/components/addLaborUser': {},
    'pages/object/prjLaborUser': {},
    'pages/object/prj_attend/replacement': {},
    'pages/object/prj_attend/laborUserApprove': {},
    'pages/object/prj_attend/components/attenUserClock': {},
  },

  'features/reports': {
    'pages/custom/statement': {},
    'pages/home/report/report': {},
    'pages/reportForms/index': {},
    'pages/reportForms/ConstructionAnalysis/index': {},
    'pages/reportForms/AllReportList/index': {},
  },

  'engines/charts': {
    'pages/object/prjEchartbig': { backGesture: false },
    'pages/object/blank': {},
  },

  'engines/people': {
    'pages/object/prjChoosePerson': {},
    'pages/mine/frameworkPerson': {},
    'pages/mine/frameworkBringback': {},
  },

  'engines/media': {
    'pages/cropper/index': { noPreload: true },
  },

  widgets: {
    'components/kw-vendor/vesko-popup/vesko-popup': { transparent: { fadeIn: 300 }, backGesture: false },
  },

  'features/videos': {
    'pages/videoCenter/index': { bounce: false },
    'pages/videoCenter/videoClassification': { reachBottomDistance: 150, bounce: false },
    'pages/videoCenter/videoClassificationDetail': { reachBottomDistance: 150, bounce: false },
  },

  'features/sign-in': {
    'pages/login/index': { quit: true },
    'pages/login/c-ponents/dingdingLogin': { openByLink: true, leadsTo: ['pages/index'] },
    'pages/login/c-ponents/enterpriseWechat/enterpriseWechat': { openByLink: true },
    'pages/login/register': {},
    'pages/mine/setting': {},
    'pages/mine/settingSecurity': {},
    'pages/mine/settingPhone': {},
    'pages/mine/settingPassword': {},
    'pages/mine/settingBinding': {},
    'pages/mine/settingAbout': {},
    'pages/mine/pcOAuth': { needsMessage: true },
    'pages/login/richtext': { openByLink: true },
    'pages/mine/statement': { lookQuery: ['type'] },
    'pages/mine/cancelAccount/cancelAccount': {},
  },
} satisfies Record<string, Record<string, WindowSettings>>

type Rooms = typeof pageTable
export type ListedPath = { [Room in keyof Rooms]: keyof Rooms[Room] }[keyof Rooms]
type None<Path extends never> = Path

/** The type error here names a page that a room's `pageTypes.ts` describes, but this table lacks. */
export type MissingPage = None<Exclude<keyof PageTable, ListedPath | `pages/developer/${string}`>>
