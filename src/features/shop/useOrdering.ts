import { mineApi, type Arrival, type ServiceOrder, type ServiceSolution } from '@/server'
import { useAdding } from '@/widgets'

/** Places an order once, though its answer may be lost: it stands among the company's unpaid ones by then. */
export function useOrdering() {
  const { add } = useAdding()

  return async function order(
    goods: readonly ServiceSolution[],
    create: (arrival: Arrival<ServiceOrder>) => Promise<{ data: ServiceOrder }>,
  ): Promise<ServiceOrder | undefined> {
    const names = goods.map(({ solution_name }) => solution_name)
    // Colleagues may order something else meanwhile.
    const isAlike = ({ items }: ServiceOrder, sent: string[]) =>
      items.length === sent.length && items.every(({ serve_name }) => sent.includes(serve_name))
    const fetchAlike = async (sent: string[]) =>
      ((await mineApi.api_order_non_pay_order()).data ?? [])
        .filter((held) => isAlike(held, sent))
        .map((held) => ({ ...held, title: sent.join('、') }))
    return (await add(names, { fetchAlike }, (_, arrival) => create(arrival)))?.data
  }
}
