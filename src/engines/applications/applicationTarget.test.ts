import { expect, test } from 'vitest'
import type { ApplicationEntry } from '@/server'
import { applicationTarget, linksAmong } from './applicationTarget'

const entry = (page: string, ca_id = '1'): ApplicationEntry => ({
  ca_id,
  app_id: '2',
  app_name: '应用',
  custom_status: 1,
  custom_url: `/pages/custom/${page}`,
})
const links = linksAmong([entry('laborinvoice', '5'), entry('checkingInRepair', '6')])

test.each([
  ['announcement', 'announcementList'],
  ['checkingIn', 'checkingIn'],
  ['invoicePool/project', 'invoicePool/project'],
])('the built-in application %s opens %s, and learns of its neighbours', (page, opened) => {
  expect(applicationTarget({ ...entry(page), app_detail: '<p>说明</p>' }, links)).toEqual({
    path: `pages/custom/${opened}`,
    query: { pageData: entry(page), ca_id: '1', reissue_ca_id: '6' },
    message: {
      htmltext: '<p>说明</p>',
      invoicePoolProject: { lw: '5' },
    },
  })
})
