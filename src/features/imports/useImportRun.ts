import { computed, reactive, ref, shallowRef, toRaw } from 'vue'
import { deepCloneByJSON } from '@/lib'
import type { ImportOffers, ImportTemplate, SubTemplate, TemplateChoice } from '@/server'
import { onSuspend, useOwnPage } from '@/shell'
import { newSet, type ImportBuilding, type ImportSet } from './importSet'

const IMPORT_RUN = Symbol('import run')
const KEPT = 'import'

interface Choice {
  template: ImportTemplate
  subTemplate: SubTemplate
}

/** A run as it survives a reload, which may come with each picture that is taken. */
interface KeptRun {
  offers: ImportOffers
  sets: (Omit<ImportSet, 'workLoads'> & { workLoads: [string, string][] })[]
  copied: ImportBuilding[]
  step: number
}

function createImportRun() {
  const templates = shallowRef<readonly ImportTemplate[]>([])
  const choice = shallowRef<Choice>()
  /** What was entered for a template is there again when that is chosen again. */
  const sets = reactive(new Map<SubTemplate, ImportSet>())
  /** Each building as it was when it was entered, to be copied even once it is changed or deleted. */
  const copySources: ImportBuilding[] = []
  const currentStep = ref(1)
  /** From then on, there is something to lose. */
  const hasBegun = ref(false)

  function find(wanted: Partial<TemplateChoice> | null): Choice | undefined {
    const template = templates.value.find(({ type }) => type === wanted?.type)
    const subTemplate = template?.template.find(({ templateType }) => templateType === wanted?.template_type)
    return template && subTemplate && { template, subTemplate }
  }

  function choose(next: Choice | undefined): void {
    choice.value = next
    if (next && !sets.has(next.subTemplate))
      sets.set(next.subTemplate, newSet(next.template.type, next.subTemplate))
  }

  function begin({ config, template: current }: ImportOffers): void {
    templates.value = config.filter(({ template }) => template.length > 0)
    choose(find(current))
  }

  function addBuilding(set: ImportSet, building: ImportBuilding): void {
    set.buildings.push(building)
    if (copySources.every(({ position }) => position !== building.position))
      copySources.push(deepCloneByJSON(building))
  }

  function keep(): KeptRun {
    const { template, subTemplate } = choice.value ?? {}
    const current = template &&
      subTemplate && { type: template.type, template_type: subTemplate.templateType }
    return {
      offers: { config: [...templates.value], template: current ?? null },
      sets: [...toRaw(sets).values()].map((set) => ({ ...set, workLoads: [...set.workLoads] })),
      copied: copySources,
      step: currentStep.value,
    }
  }

  function takeBack(kept: KeptRun): void {
    begin(kept.offers)
    for (const set of kept.sets) {
      const place = find(set)
      if (place) sets.set(place.subTemplate, { ...set, workLoads: new Map(set.workLoads) })
    }
    copySources.push(...kept.copied)
    currentStep.value = kept.step
    hasBegun.value = true
  }

  const kept = useOwnPage().takeKept(KEPT)
  if (kept) takeBack(kept as KeptRun)
  onSuspend(() => (hasBegun.value ? { [KEPT]: keep() } : undefined))

  return {
    templates,
    choice,
    set: computed(() => choice.value && sets.get(choice.value.subTemplate)),
    currentStep,
    hasBegun,
    begin,
    choose,
    copySources,
    addBuilding,
    /** How many floors have told that their rooms can be edited. */
    hintCount: ref(0),
    /** The type that the summary of a "custom" import is filtered by. */
    shownTypeId: ref(''),
  }
}

/** What belongs to one run of the wizard: its page makes it, and it goes with that. */
export const useImportRun = () => useOwnPage().share(IMPORT_RUN, createImportRun)

/** What is entered for the chosen template, and how that words it. A step after the first only shows with one. */
export function useImportSet() {
  const { set, choice } = useImportRun()
  if (!set.value || !choice.value) throw new Error('No template has been chosen')
  return { set: set.value, template: choice.value.template }
}
