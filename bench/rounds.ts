// Measures in rounds. Those of an older build run at the same moments as the new one's, so that the machine's mood hits
// both alike, and the two are compared round by round.

export const ROUNDS = 15
/** Fewer do not tell how much a number varies. */
const FEWEST = 5
/** No number is to be more than a tenth larger than in the older build. */
export const MOST_GROWTH = 1.1

/** Less than the ms of a frame is as good as that, and so are a few files or MB. */
const UNNOTICED = 16

/** The numbers of each round, by name. */
type Lists<Name extends string = string> = Record<Name, number[]>

/** Runs `round` again and again, and gives the list of each number that it returns. It measures floor and value. */
export type Repeat = <Name extends string>(
  round: () => Promise<Record<Name, number>>,
  most?: number,
) => Promise<Lists<Name>>

/** By which factor the values have grown, as the mean of all rounds, and how far off that may be by chance. */
export function compare(values: number[], older: number[]) {
  const sum = (list: number[]) => list.reduce((total, item) => total + item, 0)
  const logOf = (value = 0) => Math.log(Math.max(value, UNNOTICED))
  const logs = values.map((value, index) => logOf(value) - logOf(older[index]))
  const mean = sum(logs) / logs.length
  const variance = sum(logs.map((log) => (log - mean) ** 2)) / Math.max(logs.length - 1, 1)
  return { factor: Math.exp(mean), doubt: 2 * Math.sqrt(variance / logs.length) }
}

/** Chance can no longer hide that a number has grown too much. */
function isSettled(lists: Lists, older: Lists): boolean {
  return Object.entries(lists).every(([name, values]) => {
    const { factor, doubt } = compare(values, older[name] ?? [])
    return values.length >= FEWEST && factor + doubt < MOST_GROWTH
  })
}

/** Gives each build its `repeat`, the new one's at place 0. They begin each round together, and end when all is settled. */
export function repeatTogether(builds: number): (place: number) => Repeat {
  let held: Lists[] = []
  let waiting: ((held: Lists[]) => void)[] = []

  /** Gives the lists of all builds when each has ended its round. */
  function meet(place: number, lists: Lists): Promise<Lists[]> {
    held[place] = lists
    return new Promise((resolve) => {
      waiting.push(resolve)
      if (waiting.length < builds) return
      // Whoever came last goes first, so that neither always finds the service at work for the other.
      for (const goOn of waiting.reverse()) goOn(held)
      held = []
      waiting = []
    })
  }

  return (place) =>
    async <Name extends string>(round: () => Promise<Record<Name, number>>, most = ROUNDS) => {
      const lists: Partial<Lists<Name>> = {}
      for (let count = 0; count < most; count++) {
        const numbers = await round()
        for (const name in numbers) (lists[name] ??= []).push(numbers[name])
        const [newer, older] = await meet(place, lists as Lists)
        if (newer && older && isSettled(newer, older)) break
      }
      return lists as Lists<Name>
    }
}
