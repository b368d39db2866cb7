import { reactive, ref, shallowRef, toRaw } from 'vue'
import { deepCloneByJSON } from '@/lib'
import type { ImportOffers, ImportTemplate, SubTemplate } from '@/server'
import { onSuspend, useOwnPage } from '@/shell'
import { newSet, type ImportBuilding, type ImportSet } from './importSet'

const IMPORT_RUN = Symbol('import run')
const KEPT = 'import'

/** What a reload keeps of a run. Each picture that the user takes may cause a reload. */
interface KeptRun {
  offers: ImportOffers
  sets: (Omit<ImportSet, 'workLoads'> & { workLoads: [string, string][] })[]
  copied: ImportBuilding[]
  step: number
}

function createImportRun() {
  const templates = shallowRef<readonly ImportTemplate[]>([])
  /** The entries for each template that was chosen. They come back when the user chooses the template again. */
  const sets = reactive<ImportSet[]>([])
  /** The entries for the chosen template. */
  const set = shallowRef<ImportSet>()
  /** The buildings as first entered, one for each name. The user can copy them even after changing or deleting a building. */
  const copySources: ImportBuilding[] = []
  const currentStep = ref(1)
  /** The user has left the first step, and has something to lose from then on. */
  const hasBegun = ref(false)

  /** Without a template, the choice is given up. */
  function choose(template?: ImportTemplate, subTemplate?: SubTemplate): void {
    const isWanted = ({ type, template_type }: ImportSet) =>
      type === template?.type && template_type === subTemplate?.templateType
    if (template && subTemplate && !sets.some(isWanted)) sets.push(newSet(template.type, subTemplate))
    set.value = sets.find(isWanted)
  }

  function begin({ config, template: current }: ImportOffers): void {
    templates.value = config.filter(({ template }) => template.length > 0)
    const template = templates.value.find(({ type }) => type === current?.type)
    choose(
      template,
      template?.template.find(({ templateType }) => templateType === current?.template_type),
    )
  }

  function addBuilding(building: ImportBuilding): void {
    set.value?.buildings.push(building)
    if (copySources.every(({ position }) => position !== building.position))
      copySources.push(deepCloneByJSON(building))
  }

  function keep(): KeptRun {
    const { type, template_type } = set.value ?? {}
    return {
      offers: { config: [...templates.value], template: { type, template_type } },
      sets: toRaw(sets).map((held) => ({ ...held, workLoads: [...held.workLoads] })),
      copied: copySources,
      step: currentStep.value,
    }
  }

  function takeBack(kept: KeptRun): void {
    sets.push(...kept.sets.map((held) => ({ ...held, workLoads: new Map(held.workLoads) })))
    begin(kept.offers)
    copySources.push(...kept.copied)
    currentStep.value = kept.step
    hasBegun.value = true
  }

  const kept = useOwnPage().takeKept(KEPT)
  if (kept) takeBack(kept as KeptRun)
  onSuspend(() => (hasBegun.value ? { [KEPT]: keep() } : undefined))

  return {
    templates,
    set,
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
  const { set, templates } = useImportRun()
  const template = templates.value.find(({ type }) => type === set.value?.type)
  if (!set.value || !template) throw new Error('No template has been chosen')
  return { set: set.value, template }
}
