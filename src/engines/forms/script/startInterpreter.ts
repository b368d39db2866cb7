// The interpreter of form scripts is fetched only when it is needed.

const load = () => import('./interpreter')

/** Fetches the interpreter and tries it out, so that the first form with a script opens like any other. */
export async function preloadInterpreter(): Promise<void> {
  const interpreter = await (await load()).createInterpreter()
  interpreter?.run('', () => null)
}

/** Gives nothing in a browser that cannot run it. */
export const startInterpreter = () =>
  load()
    .then(({ createInterpreter }) => createInterpreter())
    .catch(() => 'unreachable' as const)
