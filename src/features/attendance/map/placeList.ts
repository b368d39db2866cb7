import type { FoundPlace } from '@/device'

/** Puts the kept place first. If the search has found it too, it is listed once, with the name that the map gives it. */
export function keepFirst(kept: FoundPlace, found: readonly FoundPlace[]): FoundPlace[] {
  const isSame = ({ address }: FoundPlace) => address !== '' && address === kept.address
  const name = found.filter(isSame).at(-1)?.name ?? kept.name
  return [{ ...kept, name }, ...found.filter((place) => !isSame(place))]
}
