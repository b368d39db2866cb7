// The servers' records, in the servers' own field names. The local service answers with the same types.
export type * from './account'
export type * from './applications'
export type * from './common'
export type * from './companies'
export type * from './files'
export type * from './home'
export type * from './messages'
