export { default as FieldFrame } from './fields/FieldFrame.vue'
export { default as FieldValue } from './fields/FieldValue.vue'
export type { EditedRecord, FlowConditions, FormOptions } from './formTypes'
export { default as AddRow } from './fields/AddRow.vue'
export { default as FieldInput } from './fields/FieldInput.vue'
export { cellBySign } from './fields/lookUp'
export { default as KwForm } from './KwForm.vue'
export { touch } from './model/cell'
export { fileAddress, shownPictures } from './model/files'
export {
  amountOf,
  exactNumber,
  plainAmount,
  readAmount,
  sumOfAmounts,
  twoDecimals,
  yuanText,
} from './model/amounts'
export { transformSubmitData } from './model/submit'
export { isEmpty, textOf } from './model/values'
export { downloadFile, viewDocument } from './openFile'
export { default as FileIcon } from './fields/FileIcon.vue'
export { default as FormEditLogs } from './records/FormEditLogs.vue'
export { default as ListShows } from './records/ListShows.vue'
export { imgData, listTypeOf, placeOfMenu, type FileMenu, type ListType } from './records/recordCards'
export { default as RoundStamp } from './records/RoundStamp.vue'
export { saveEditLog } from './records/saveEditLog'
export { default as SearchDrawer } from './search/SearchDrawer.vue'
export { useListSearch } from './search/useListSearch'
export { useForm, type Form, type LoadedRecord } from './useForm'
