import type { InputHTMLAttributes } from 'vue'

type Keyboard = Pick<InputHTMLAttributes, 'type' | 'inputmode' | 'autocomplete'>

/** For each kind of `Phonein`: its keyboard, and what the browser may offer to fill in. */
export const INPUT_KINDS = {
  phone: { type: 'tel', inputmode: 'numeric', autocomplete: 'username' },
  new_phone: { type: 'tel', inputmode: 'numeric', autocomplete: 'off' },
  code: { type: 'text', inputmode: 'numeric', autocomplete: 'one-time-code' },
  username: { type: 'text', inputmode: 'text', autocomplete: 'name' },
  invite_code: { type: 'text', inputmode: 'text', autocomplete: 'off' },
  reason: { type: 'text', inputmode: 'text', autocomplete: 'off' },
  password: { type: 'password', inputmode: 'text', autocomplete: 'new-password' },
  password_confirmation: { type: 'password', inputmode: 'text', autocomplete: 'new-password' },
  old_password: { type: 'password', inputmode: 'text', autocomplete: 'current-password' },
} as const satisfies Record<string, Keyboard>

export type InputKind = keyof typeof INPUT_KINDS
