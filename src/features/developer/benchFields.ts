import type { FormField } from '@/server/types'

const KINDS = [
  { element: 'Textbox', prompt: '请输入...' },
  { element: 'Num', suffix: '件', is_total: '1' },
  { element: 'Money', unit: '￥', thousandth: true, is_total: '1' },
  { element: 'Choice', type: 'single', option: ['是', '否'], prompt: '请选择...' },
  { element: 'Data', dataType: 'date', prompt: '请选择...' },
]

/** The five most common kinds of field, in turn. */
export function fieldsOf(length: number): FormField[] {
  return Array.from({ length }, (_, index) => {
    const common = {
      id: `f${index}`,
      field_sign: `f${index}`,
      title: `字段${index + 1}`,
      status: '1',
      value: '',
    }
    return { ...common, ...KINDS[index % KINDS.length], isRequired: index % 7 === 0 } as FormField
  })
}
