// The pages that the phones open beside the app: where a payment is made, what an activity is about, and a chat.
import { Hono } from 'hono'
import { html } from 'hono/html'
import { Refusal } from '../../call.ts'
import type { World } from '../../world.ts'
import { findPayment, pay } from './payments.ts'

const STYLE =
  'body{margin:0;padding:12vh 24px;font:16px/1.8 system-ui,sans-serif;text-align:center;color:#222}b{display:block;font-size:40px}button{width:100%;max-width:320px;margin-top:16px;padding:12px;border:1px solid #1466eb;border-radius:24px;background:#fff;color:#1466eb;font:inherit}button:first-child{background:#1466eb;color:#fff}'

const page = (title: string, body: unknown) =>
  html`<!doctype html>
    <html lang="zh-Hans">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width" />
      <title>${title}</title>
      <style>
        ${STYLE}
      </style>
      ${body}
    </html>`

export function webPages(world: World) {
  const app = new Hono()

  app.get('/pay/:code', (c) => {
    const { amount, payType, order } = findPayment(world, c.req.param('code'))
    // The provider knows the shop by the page that leads to it.
    if (payType === 'wechat' && !c.req.header('referer'))
      throw new Refusal('商家参数格式有误，请联系商家解决')
    return c.html(
      page(
        '付款',
        html`<p>${payType === 'wechat' ? '微信支付' : '支付宝支付'}</p>
          <b>￥${amount}</b>
          <p>订单 ${order.id}</p>
          <form method="post"><button>付款</button><button name="cancelled" value="1">取消</button></form>`,
      ),
    )
  })

  app.post('/pay/:code', async (c) => {
    const { cancelled } = await c.req.parseBody()
    if (!cancelled) pay(world, c.req.param('code'))
    return c.html(
      page(
        '付款',
        html`<b>${cancelled ? '已取消付款' : '付款成功'}</b>
          <p>请返回应用</p>`,
      ),
    )
  })

  for (const path of ['/api/activity/view/common/index.html', '/activity/safety']) {
    app.get(path, (c) => {
      const { id = '', phone = '', user_id = '' } = c.req.query()
      const title = world.activities.find((activity) => activity.id === id)?.title ?? '活动'
      return c.html(
        page(
          title,
          html`<b>${title}</b>
            <p>会员 ${user_id}，手机 ${phone}</p>
            <p>您已报名，祝您好运！</p>`,
        ),
      )
    })
  }

  app.get('/chat/page', (c) =>
    c.html(page('在线客服', html`<p>您好，这里是演示客服。请问有什么可以帮您？</p>`)),
  )

  app.onError((error, c) => {
    if (!(error instanceof Refusal)) throw error
    return c.html(page('提示', html`<p>${error.message}</p>`), 400)
  })
  return app
}
