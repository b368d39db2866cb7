import type { Field, FieldKind, FormField } from '@/server/types'

/** A field that the app defines itself. It is editable, visible, required and empty unless `own` says otherwise. */
export function fixedField<Kind extends FieldKind>(
  element: Kind,
  id: string,
  title: string,
  own: Partial<Field<Kind>> = {},
): FormField {
  const common = {
    field_sign: id,
    prompt: '请输入...',
    value: '',
    status: '1',
    isRequired: 1,
    isHidden: false,
  }
  return { element, id, title, ...common, ...own } as FormField
}

export const hidden = { isRequired: '0', isHidden: true }
export const picked = { prompt: '请选择...' }
export const inYuan = { unit: '￥', thousandth: true }
export const taxRate = {
  prompt: '',
  suffix: '%',
  numBaseRule: 'noNegative',
  paralanguage: '填写税率（非负数）',
}
