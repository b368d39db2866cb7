// A company's notices. Each of them reaches its receivers as a message.
import { DAY, HOUR } from '../../../src/lib/time.ts'
import type { Area } from '../../call.ts'
import { dateTimeText, nextId, type World } from '../../world.ts'
import { usernameOf } from '../accounts/world.ts'
import { administratorsOf, membersOf } from '../companies/world.ts'
import { sitePicture } from '../home/seed.ts'
import { deliver, newNotice, noticeAnswers, type Notice } from './notices.ts'

declare module '../../world.ts' {
  interface World {
    /** The last one written is the last. */
    notices: Notice[]
  }
}

const SAMPLES = [
  {
    age: 20 * DAY,
    title: '报销单据提交时间调整',
    html: '<p>即日起，报销单据请于每月 25 日前提交财务部。</p>',
    isRead: true,
  },
  {
    age: 5 * HOUR,
    title: '关于开展年终安全大检查的通知',
    html: `<img src="${sitePicture(206)}"><p>各项目部：公司将于下周对在建项目开展安全大检查，重点检查临时用电、脚手架和起重机械，请提前自查并备好台账。</p>`,
    isRead: false,
  },
]

function seedCompany(world: World, companyId: string): void {
  const fqrid = administratorsOf(world, companyId)[0]?.userId ?? ''
  const jieshouren = membersOf(world, companyId).map(({ userId }) => {
    const username = usernameOf(world, userId)
    return { id: userId, user_id: userId, workNo: userId, username, userName: username }
  })
  for (const { age, title, html, isRead } of SAMPLES) {
    const sent = world.now() - age
    const notice = newNotice(nextId(world), companyId, {
      fqrid,
      fqr: usernameOf(world, fqrid),
      faqirq: dateTimeText(sent),
      gonggaobiaoti: title,
      gonggaofenlei: '通知',
      neironglaiyuan: '自定义内容',
      gonggaoneirong: html,
      jieshouren,
    })
    world.notices.push(notice)
    deliver(world, notice, sent)
    if (!isRead) continue
    for (const { user_id } of jieshouren) notice.readBy.add(user_id)
    for (const { record } of world.messages) if (record.skip_id === notice.id) record.is_read = 1
  }
}

export const notices = {
  world: () => ({ notices: [] }),
  seed(world) {
    for (const { id } of world.companies) seedCompany(world, id)
  },
  answers: { api: noticeAnswers },
} satisfies Area
