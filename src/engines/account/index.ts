// What the sign-in, account and invitation pages are put together from.
export { default as AgreementLinks } from './AgreementLinks.vue'
export { default as Goback } from './Goback.vue'
export { passwordAuthentication, verificationCodeAuthentication, mismatchLabel } from './inputRules'
export { default as LoginTip } from './LoginTip.vue'
export { default as LoginTitle } from './LoginTitle.vue'
export { default as Phonein } from './Phonein.vue'
export { default as Point } from './Point.vue'
