// What can be bought of a good, in one shape for all three kinds of purchase.
import { groupDigits, isOn } from '@/lib'
import { serviceShopApi } from '@/server'
import type { ScaleGroup, ServeType, ServicePackage, ServiceSolution, UpgradeOption } from '@/server'
import type { CartItem } from '@/store'
import { termText } from './texts'

export interface Offer {
  /** "2年", "1,000条", or a company's size. */
  text: string
  price: number | string
  package?: ServicePackage
  /** Only for an upgrade to a larger company size. */
  scaleId?: string
}

export interface Size {
  /** None where the size does not matter. */
  name?: string
  /** The company has not outgrown it. */
  canBuy: boolean
  offers: Offer[]
}

const yearsOf = (pack: ServicePackage): Offer => ({
  text: termText(pack),
  price: pack.price,
  package: pack,
})

const quantityOf = (pack: ServicePackage): Offer => ({
  text: `${groupDigits(pack.duration)}${pack.unit}`,
  price: pack.price,
  package: pack,
})

const upgradeOf = ({ scale, price }: UpgradeOption): Offer => ({ text: scale.name, price, scaleId: scale.id })

const sizeOf = ({ name, purchase, data }: ScaleGroup): Size => ({
  name,
  canBuy: isOn(purchase),
  offers: data.filter(({ is_buy }) => isOn(is_buy)).map(yearsOf),
})

export async function fetchOffers(
  solution_id: string,
  serve_type: ServeType,
): Promise<{ solution: ServiceSolution; sizes: Size[] }> {
  const query = { solution_id, serve_type }
  if (serve_type === 3) {
    const { list, solution } = (await serviceShopApi.api_renew_upgradeList(query)).data
    return { solution, sizes: [{ canBuy: true, offers: list.map(upgradeOf) }] }
  }
  const { list, solution } = (await serviceShopApi.api_renew_lists(query)).data
  if (serve_type === 1) return { solution, sizes: (list as ScaleGroup[]).map(sizeOf) }
  // Only the packages of a solution are sure to say whether they can be bought.
  const packages = (list as ServicePackage[]).filter(({ is_buy = true }) => isOn(is_buy))
  return { solution, sizes: [{ canBuy: true, offers: packages.map(quantityOf) }] }
}

/** The package as it is sold today. The cart keeps an older copy. Nothing if the package is no longer sold. */
export async function fetchPresentPackage(row: CartItem): Promise<ServicePackage | undefined> {
  const { sizes } = await fetchOffers(row.solution.id, row.type)
  const packages = sizes.flatMap(({ offers }) => offers).map((offer) => offer.package)
  return packages.find((pack) => pack?.id === row.package.id)
}
