import type { FoundPlace } from '@/device'

/** Where the kept place is found again, it stands once, under the name that the map has for it. */
export function keepFirst(kept: FoundPlace, found: readonly FoundPlace[]): FoundPlace[] {
  const isSame = ({ address }: FoundPlace) => address !== '' && address === kept.address
  const name = found.filter(isSame).at(-1)?.name ?? kept.name
  return [{ ...kept, name }, ...found.filter((place) => !isSame(place))]
}
