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
const isSent = ({ items }: ServiceOrder, sent: Ordered[]) =>
  items.length === sent.length &&
  items.every(({ serve_name, packages_id }) =>
    // An upgrade is sent without a package.
    sent.some(
      ({ solution_name, pack_id }) => solution_name === serve_name && (!pack_id || pack_id === packages_id),
    ),
  )

async function fetchUnpaid() {
  const { data: unpaid } = await mineApi.api_order_non_pay_order()
  const details = await inBackground(() =>
    Promise.all(unpaid.map(({ id }) => mineApi.api_order_detail({ order_id: id }))),
  )
  return details.map(({ data }) => data)
}

/** Places an order only once. If the answer is lost, the order is looked for among the company's unpaid orders. */
export function useOrdering() {
  const { add } = useAdding()
  return async (
    ordered: Ordered[],
    create: (arrival: Arrival<ServiceOrder>) => Promise<{ data: ServiceOrder }>,
  ): Promise<ServiceOrder | undefined> =>
    (await add(ordered, fetchUnpaid, (_, arrival) => create(arrival), isSent))?.data
}
