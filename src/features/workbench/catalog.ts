import { companyApplicationApi } from '@/server'
import type { ApplicationEntry, ApplicationGroup, Caller, CallerOptions } from '@/server'

interface Catalog {
  app: ApplicationEntry[]
  app_group: ApplicationGroup[]
  app_common: ApplicationEntry[]
}

export async function fetchCatalog(
  query: Caller & { common?: true },
  options?: CallerOptions,
): Promise<Catalog> {
  const { data } = await companyApplicationApi.api_companyApplication_companyApp(query, options)
  return {
    app: data.app ?? [],
    app_group: data.app_group ?? [],
    app_common: data.app_common?.filter((entry) => entry !== null) ?? [],
  }
}

/** An application whose group is unknown is left out. */
export function groupsOf({ app, app_group }: Pick<Catalog, 'app' | 'app_group'>) {
  return app_group.map(({ dict_label: title, dict_value }) => ({
    title,
    appArr: app.filter((entry) => entry.app_group === dict_value),
  }))
}
