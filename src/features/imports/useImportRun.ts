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

/** What a reload keeps of a run. Each picture that the user takes may cause a reload. */
interface KeptRun {
  offers: ImportOffers
  sets: (Omit<ImportSet, 'workLoads'> & { workLoads: [string, string][] })[]
  copied: ImportBuilding[]
  step: number
}

function createImportRun() {
  const templates = shallowRef<readonly ImportTemplate[]>([])
  const choice = shallowRef<Choice>()
  /** The entries for each template. They come back when the user chooses the template again. */
  const sets = reactive(new Map<SubTemplate, ImportSet>())
  /** The buildings as first entered, one for each name. The user can copy them even after changing or deleting a building. */
  const copySources: ImportBuilding[] = []
  const currentStep = ref(1)
  /** The user has left the first step, and has something to lose from then on. */
  const hasBegun = ref(false)

  function find(wanted: Partial<TemplateChoice> | undefined): Choice | undefined {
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
      offers: { config: [...templates.value], template: current },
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
    /** How many floors have shown the hint that their rooms can be edited. */
    hintCount: ref(0),
    /** The type that the summary of a "custom" import is filtered by. */
    shownTypeId: ref(''),
  }
}

/** The state of one run of the wizard. It lives as long as the page of the wizard. */
export const useImportRun = () => useOwnPage().share(IMPORT_RUN, createImportRun)

/** The entries for the chosen template, and the template. Only for the steps after the first, which need a template. */
export function useImportSet() {
  const { set, choice } = useImportRun()
  if (!set.value || !choice.value) throw new Error('No template has been chosen')
  return { set: set.value, template: choice.value.template }
}
