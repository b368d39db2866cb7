import type { Page } from '@playwright/test'
import type { TestServer } from '../service/testServer.ts'
import { expect, type App } from './fixtures.ts'

export const SAVE = '/api/companyApplication/save'

export function formOf(server: TestServer, name: string) {
  const form = server.world.applications.find(({ app_name }) => app_name === name)?.form
  if (!form) throw new Error(`${name} has no form`)
  return form
}

/** The values of the last save, by `field_sign`; of a table, its `listData`. */
export function lastSave(server: TestServer): Record<string, unknown> {
  const { table_field } = server.requests(SAVE).at(-1)?.fields as { table_field: Record<string, unknown>[] }
  return Object.fromEntries(
    table_field.map(({ field_sign, value, listData }) => [String(field_sign), listData ?? value]),
  )
}

/** Sends a new record with a double tap. Its application's list shows then. */
export async function send(app: App, button: '发起' | '保存' = '发起') {
  await app.button(button).dblclick()
  await expect(app.tab('全部申请')).toHaveAttribute('aria-selected', 'true')
}

/** Saves a modified record, and confirms that with a double tap. */
export async function saveEdit(app: App) {
  await app.tap('保存')
  await app.dialog.getByRole('button', { name: '确定' }).dblclick()
}

export function driveForms(app: App, page: Page) {
  const picker = (title: string) => app.screen.getByRole('button', { name: new RegExp(`^${title}：`) })

  return {
    picker,

    /** Opens a field's picker page and taps what bears these words. */
    async pick(title: string, words: string, confirm?: '确定') {
      // The page with the field may still be about to open.
      await picker(title).last().waitFor()
      const opener = await app.screen.getAttribute('data-page')
      await picker(title).last().click()
      await expect(app.screen).not.toHaveAttribute('data-page', opener ?? '')
      await app.screen.locator('button', { hasText: words }).first().click()
      if (confirm) await app.tap(confirm)
      await expect(app.screen).toHaveAttribute('data-page', opener ?? '')
    },

    /** A purchase of sand for 2850.00, as far as it is the same for everybody. */
    async fillPurchase(amounts: Record<string, string> = { 数量: '30', 单价: '95' }) {
      await app.field('采购事由').fill('地库垫层')
      await this.pick('材料类别', '砂石')
      await app.tap('打开采购明细')
      await app.tap('增加一行')
      await this.pick('材料名称', '中砂')
      for (const [title, text] of Object.entries(amounts)) await app.field(title).fill(text)
      await app.tap('返回')
    },

    async chooseFiles(opener: string, ...names: string[]) {
      const [chooser] = await Promise.all([page.waitForEvent('filechooser'), app.button(opener).click()])
      await chooser.setFiles(names.map((name) => ({ name, mimeType: '', buffer: Buffer.from(name) })))
    },

    async expectRefusal(text: string) {
      await app.tap('保存')
      await expect(app.toast).toHaveText(text)
    },
  }
}
