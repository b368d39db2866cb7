// The course of a payment: the coupons are checked, and then the provider's app or its web page takes the money.
import { ref } from 'vue'
import { device, judgeSystemEnv, type Device } from '@/device'
import { useSubmit } from '@/saving'
import { isRefusal, mineApi, type PaymentForm, type PayType, type ServiceOrder } from '@/server'
import { noteOutdated, openPaths, replace, settings, usePage } from '@/shell'
import { isSure, popup } from '@/store'
import { chosenCoupon } from './prices'

const PROVIDERS = { wechat: 'wxpay', alipay: 'alipay' } as const

/** Waits until the user has closed the dialog that the failed request has opened. */
const untilRead = ({ message }: Error) => popup.openFailure({ content: message })

export function usePayment() {
  const { isOpen, close } = usePage('pages/mine/invoicePay')
  const payType = ref<PayType>('wechat')

  /** The server refuses if the chosen coupons differ from its own. So the user pays the price that is shown. */
  const checkCoupons = ({ id, items }: ServiceOrder) =>
    mineApi.api_order_validCoupon({
      order_id: id,
      items: items.map((item) => ({ id: item.id, coupon_id: chosenCoupon(item)?.id })),
    })

  async function startInApp(form: PaymentForm): Promise<unknown> {
    try {
      return (await mineApi.api_pay_payment(form)).data
    } catch (error) {
      if (isRefusal(error)) {
        await untilRead(error)
        await isSure(error.message, { title: '警告', showCancel: false })
        close()
      }
      throw error
    }
  }

  async function payInApp(order: ServiceOrder, pay: NonNullable<Device['pay']>): Promise<boolean> {
    await checkCoupons(order)
    const details = await startInApp({ order_id: order.id, pay_type: payType.value })
    if (!isOpen()) return false
    // Without payment details, the coupons have paid for the whole order.
    const isPaid = !details || (await pay(PROVIDERS[payType.value], details).catch(() => false))
    if (isPaid) await isSure('购买成功！', { showCancel: false })
    return isPaid
  }

  async function fetchPayPage(order: ServiceOrder, pay_type: PayType): Promise<string> {
    await checkCoupons(order)
    const { pay_code } = (await mineApi.api_pay_scan({ order_id: order.id, pay_type })).data
    return isOpen() ? pay_code : ''
  }

  async function payOnPage(order: ServiceOrder): Promise<boolean> {
    const referer = payType.value === 'wechat' ? (settings().payReferer ?? '') : undefined
    const closePayPage = await device.openWebPage(fetchPayPage(order, payType.value), referer)
    const isPaid = isOpen() && (await isSure('是否付款成功？', { confirmText: '是', cancelText: '否' }))
    closePayPage?.()
    return isPaid
  }

  /** Goes to the list of orders, but not inside DingTalk, where that list is empty. */
  function leave(): void {
    const isAboveRecords = openPaths().includes('pages/mine/invoiceRecord')
    if (!isAboveRecords && !judgeSystemEnv().isDingTalk) return replace('pages/mine/invoiceRecord')
    close()
  }

  const { busy, submit } = useSubmit(async (order: ServiceOrder) => {
    try {
      const isPaid = device.pay ? await payInApp(order, device.pay) : await payOnPage(order)
      if (isPaid && isOpen()) leave()
    } finally {
      // Only the server knows what has come of it, and what another administrator has done meanwhile.
      noteOutdated()
    }
  })

  return { payType, busy, pay: submit }
}
