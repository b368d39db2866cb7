// From a field's kind to its widget.
import { h, type Component, type FunctionalComponent, type Slot, type VNodeProps } from 'vue'
import type { FieldKind, FormField } from '@/server'
import type { Cell } from '../model/cell'
import { layoutOf } from '../model/tables'
import AssociationField from './AssociationField.vue'
import CaptionField from './CaptionField.vue'
import ChoiceField from './ChoiceField.vue'
import DataField from './DataField.vue'
import DescribeField from './DescribeField.vue'
import DescriptionField from './DescriptionField.vue'
import FileField from './FileField.vue'
import ImgField from './ImgField.vue'
import ListCards from './ListCards.vue'
import ListInline from './ListInline.vue'
import ListSummary from './ListSummary.vue'
import MoneyField from './MoneyField.vue'
import NumField from './NumField.vue'
import OtherField from './OtherField.vue'
import PhotographField from './PhotographField.vue'
import PickerField from './PickerField.vue'
import SiteField from './SiteField.vue'
import SliderField from './SliderField.vue'
import SwitchField from './SwitchField.vue'
import TextboxField from './TextboxField.vue'

const WIDGETS = new Map<string, Component>(
  Object.entries({
    Caption: CaptionField,
    Textbox: TextboxField,
    Photograph: PhotographField,
    Img: ImgField,
    Money: MoneyField,
    Num: NumField,
    Describe: DescribeField,
    Choice: ChoiceField,
    Data: DataField,
    Association: AssociationField,
    Affiliated: PickerField,
    Bringback: PickerField,
    Think: PickerField,
    File: FileField,
    Site: SiteField,
    List: ListSummary,
    Switch: SwitchField,
    Slider: SliderField,
    Description: DescriptionField,
    /** Only the page draws it. */
    slot: () => null,
  } satisfies Record<FieldKind, Component>),
)

const TABLES: Record<ReturnType<typeof layoutOf>, Component> = {
  page: ListSummary,
  cards: ListCards,
  inline: ListInline,
}

const drawInRow = ({ cell }: { cell: Cell }) => h(Subassembly, { cell })

/** A slot writes through `cell.enter`, so that Back asks before the user's entry is lost. */
export type PageSlots = Record<string, Slot<{ field: FormField; cell: Cell }> | undefined>

interface Inputs extends Pick<VNodeProps, 'key'> {
  cell: Cell
  pageSlots?: PageSlots
}

/** Draws one field, or one cell of a row. It is a bare function, because there are hundreds. */
export const Subassembly: FunctionalComponent<Inputs> = ({ cell, pageSlots }) => {
  const { field } = cell
  if (cell.isHidden) return null
  if (field.element === 'List') return h(TABLES[layoutOf(field)], { cell }, { default: drawInRow })
  const slot = pageSlots?.[field.field_sign] ?? pageSlots?.[field.id] ?? pageSlots?.[field.element]
  if (slot) return h('div', { 'data-cell': cell.key }, slot({ field, cell }))
  return h(WIDGETS.get(field.element) ?? OtherField, { cell })
}
Subassembly.props = ['cell', 'pageSlots']
