import { expect, test } from 'vitest'
import type { Component } from 'vue'
import { definePages, relaunch, usePage } from '@/shell'
import { settle, startApp } from '@/testing'
import Supply from '../pages/custom/h5CorrectiveSupply.vue'

const photo = { element: 'File', id: 'zp', field_sign: 'zp', title: '照片', status: 1, isRequired: 1 }
const materials = {
  ...{ element: 'List', id: 'qd', field_sign: 'child_ghxd_gonghuoqingdan', title: '供货清单', isRequired: 1 },
  listData: { header: [photo], rowData: [], summation: [] },
}
const order = { data: { main: { id: '1', company_id: '11' } }, config: { table_field: [materials] } }

test.each([0, 1])(
  'a shipment with %i rows goes out without the photos that only members can add',
  async (count) => {
    const app = await startApp()
    const saved: unknown[] = []
    async function answerAll() {
      await settle()
      for (const request of app.sent.splice(0)) {
        if (request.url.endsWith('/supply/save')) saved.push(request.body)
        await request.answer({ code: 1, data: request.url.includes('H5/edit') ? order : {} })
      }
    }
    const rowEditor = () => {
      const { message, close } = usePage('pages/custom/listList2')
      message?.keepRow({ zp: [] })
      close()
      return () => null
    }
    definePages({
      'pages/custom/h5CorrectiveSupply': { settings: {}, component: Supply as Component },
      'pages/custom/listList2': { settings: {}, component: { setup: rowEditor } },
    })
    relaunch('pages/custom/h5CorrectiveSupply', { state: 'shipments', id: '1', ca_id: '2' })
    await answerAll()
    await answerAll()
    if (count > 0) await app.tap('新增发货明细')
    await app.tap('确认发货')
    await answerAll()
    await answerAll()
    expect(saved).toMatchObject([{ link_id: '1', detail: { length: count } }])
  },
)
