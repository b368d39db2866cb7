import { computed, reactive, ref, shallowRef } from 'vue'
import { deepCloneByJSON } from '@/lib'
import type { ImportOffers, ImportTemplate, SubTemplate } from '@/server'
import { useOwnPage } from '@/shell'
import { newSet, type ImportBuilding, type ImportSet } from './importSet'

const IMPORT_RUN = Symbol('import run')

interface Choice {
  template: ImportTemplate
  subTemplate: SubTemplate
}

function createImportRun() {
  const templates = shallowRef<readonly ImportTemplate[]>([])
  const choice = shallowRef<Choice>()
  /** What was entered for a template is there again when that is chosen again. */
  const sets = reactive(new Map<SubTemplate, ImportSet>())
  /** Each building as it was when it was entered, to be copied even once it is changed or deleted. */
  const copySources: ImportBuilding[] = []

  function choose(next: Choice | undefined): void {
    choice.value = next
    if (next && !sets.has(next.subTemplate))
      sets.set(next.subTemplate, newSet(next.template.type, next.subTemplate))
  }

  function begin({ config, template: current }: ImportOffers): void {
    templates.value = config.filter(({ template }) => template.length > 0)
    const template = templates.value.find(({ type }) => type === current?.type)
    const subTemplate = template?.template.find(({ templateType }) => templateType === current?.template_type)
    choose(template && subTemplate && { template, subTemplate })
  }

  function addBuilding(set: ImportSet, building: ImportBuilding): void {
    set.buildings.push(building)
    if (copySources.every(({ position }) => position !== building.position))
      copySources.push(deepCloneByJSON(building))
  }

  return {
    templates,
    choice,
    set: computed(() => choice.value && sets.get(choice.value.subTemplate)),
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
