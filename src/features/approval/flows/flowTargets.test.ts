import { expect, test } from 'vitest'
import { myFlowDetailFn, recycleDetailFn } from './flowTargets'

const STEP = { run_flow_id: 'f', run_flow_step_id: 's' }
const EXAMINE = 'pages/home/examine'
const DETAILS = 'pages/workbench/details'
const LOOK = { ca_id: 'c', id: 'd', app_id: 'a', name: '详情', type: 'look', recycleId: 'r' }

// prettier-ignore
test.each([
  ['/pages/custom/projectincome', EXAMINE, { pageDataType: 'projectincome' }],
  ['/pages/custom/budgetChange/budgetChangeIndex', EXAMINE, { pageDataType: 'budgetDetail' }],
  ['/pages/custom/bond/bondIndex', EXAMINE, { pageDataType: 'depositDe', customData: { id: 'd', run_flow_step_id: 's' } }],
  ['/pages/home/examine', EXAMINE, {}],
])('my flow at %s opens %s', (url, path, query) => {
  expect(myFlowDetailFn({ url, skip_id: 'd', ...STEP })).toEqual({ path, query: { ...STEP, ...query } })
})

// prettier-ignore
test.each([
  ['/pages/custom/projectincome', 'pages/custom/projectincomeFill', LOOK],
  ['/pages/custom/checkingInRepair', DETAILS, { ...LOOK, pageDataType: 'repairApproval', customData: { id: 'd' } }],
  ['/pages/custom/bond/bondIndex', DETAILS, { ...LOOK, pageDataType: 'depositDe', customData: { id: 'd' } }],
  ['/pages/custom/invoicePool/project', 'pages/custom/invoicePool/invoiceInfo', LOOK],
  ['https://elsewhere.test/', DETAILS, LOOK],
])('a deleted record of %s opens %s', (url, path, query) => {
  expect(recycleDetailFn({ url, id: 'r', data_id: 'd', ca_id: 'c', app_id: 'a' })).toEqual({ path, query })
})
