// What the fields of built-in forms are put together from. A field is optional unless `required` follows. The local service reads
// this file, too.
export const typed = { prompt: '请输入...', status: '1', isRequired: '0' } as const
export const picked = { prompt: '请选择...', status: '1', isRequired: '0' } as const
export const required = { isRequired: 1 } as const
export const hidden = { isHidden: true } as const
/** One entry of a dictionary. */
export const choice = { element: 'Choice', type: 'single', isDict: true, ...picked, ...required } as const
