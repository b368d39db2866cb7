import { addRecord, type Story } from '../service/areas/records/seed.ts'
import type { TestServer } from '../service/testServer.ts'
import { expect, type App } from './fixtures.ts'

export const PASS = '/api/companyApplication/doApprove'
export const FLOW = '/api/runFlow/flow'

/** Leaves this record as the only one, and its to-dos as the only messages. */
export function seedOnly({ world }: TestServer, story: Story) {
  world.messages = []
  world.records = []
  return addRecord(world, story)
}

export const todo = (app: App, words: string) =>
  app.screen.getByRole('article').getByRole('button', { name: words })

/** A card of the flow, by its node's name. */
export const step = (app: App, name: string) => app.screen.getByRole('listitem', { name, exact: true })

export async function openTodos(app: App, person: { id: string; phone: string }) {
  await app.startAs(person)
  await app.row('待办事项').click()
  await app.expectPage('home/listDetail')
}

export async function openTodo(app: App, words: string) {
  await todo(app, words).first().click()
  await expect(step(app, '发起人')).toBeAttached()
}

/** Confirms with a double tap. */
export async function decide(app: App, button: '通过' | '暂缓', text?: string) {
  await app.tap(button)
  if (text !== undefined) await app.dialog.getByRole('textbox').fill(text)
  await app.dialog.getByRole('button', { name: '确定' }).dblclick()
}

/** On the address book, which has just been opened. */
export async function tickPeople(app: App, ...names: string[]) {
  await app.expectPage('workbench/bringbackList')
  for (const name of names) {
    await app.screen.getByRole('searchbox').fill(name)
    await app.screen.getByRole('checkbox', { name }).click()
  }
  await app.tap('确定')
  await expect(app.screen).not.toHaveAttribute('data-page', 'pages/workbench/bringbackList')
}
