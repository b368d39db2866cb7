// What a company's forms pick from: lists of words, suppliers, teams, materials, and what other areas add.
import type { Area } from '../../call.ts'
import { dictionaryAnswers } from './dictionary.ts'
import { seedDictionary } from './seed.ts'
import { sourceAnswers } from './sources.ts'

declare module '../../world.ts' {
  interface World {
    dictionary: { companyId: string; dict_type: string; dict_label: string }[]
    /** Suppliers, teams, materials. */
    relations: {
      id: string
      companyId: string
      relation_id: string
      values: Record<string, string | string[]>
    }[]
  }
}

export const dictionary = {
  world: () => ({
    dictionary: [],
    relations: [],
    codes: new Map(),
    systemSources: new Map(),
    bringbacks: new Map(),
  }),
  seed: seedDictionary,
  answers: { api: { ...dictionaryAnswers, ...sourceAnswers } },
} satisfies Area
