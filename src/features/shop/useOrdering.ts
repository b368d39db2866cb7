import { useAdding } from '@/saving'
import { mineApi, type Arrival, type ServiceOrder } from '@/server'
import { inBackground } from '@/shell'

/** A package of a good, or a larger size for it. */
interface Ordered {
  solution_name: string
  pack_id?: string
  scale_id?: string
}

/** Whether an order is for the same goods. A colleague may have ordered something else meanwhile. */
const isAlike = ({ items }: ServiceOrder, sent: Ordered[]) =>
  items.length === sent.length &&
  items.every(({ serve_name }) => sent.some(({ solution_name }) => solution_name === serve_name))

/** An upgrade is sent without a package, so there is none to compare. */
const isSent = ({ items }: ServiceOrder, sent: Ordered[]) =>
  sent.every(({ pack_id }) => !pack_id || items.some(({ packages_id }) => packages_id === pack_id))

async function fetchAlike(sent: Ordered[]) {
  const { data: unpaid } = await mineApi.api_order_non_pay_order()
  const details = await inBackground(() =>
    Promise.all(unpaid.map(({ id }) => mineApi.api_order_detail({ order_id: id }))),
  )
  return details
    .filter(({ data }) => isAlike(data, sent))
    .map(({ data }) => ({ ...data, title: data.subject }))
}

/** Places an order only once. If the answer is lost, the order is looked for among the company's unpaid orders. */
export function useOrdering() {
  const { add } = useAdding()
  return async (
    ordered: Ordered[],
    create: (arrival: Arrival<ServiceOrder>) => Promise<{ data: ServiceOrder }>,
  ): Promise<ServiceOrder | undefined> =>
    (await add(ordered, { fetchAlike, isSent }, (_, arrival) => create(arrival)))?.data
}
