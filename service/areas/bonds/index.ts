// Bonds for bids and contracts, and the guarantees that stand in for them.
import type { Area } from '../../call.ts'
import { addApplication, builtIn, MONEY } from '../applications/seed.ts'
import { asCallTo, builtInRecords } from '../records/builtIn.ts'
import { BOND, bondForm, GUARANTEE, guaranteeForm } from './forms.ts'
import { pickGuaranteeRequest } from './requests.ts'
import { seedBonds } from './seed.ts'

const bondRecords = builtInRecords()
const guarantees = builtInRecords()

export const bonds = {
  world: () => ({ guaranteeRequests: [] }),

  seed(world) {
    addApplication(world, {
      ...builtIn('bond/bondIndex'),
      app_name: BOND,
      app_group: MONEY,
      icon_url: 'icon-seal',
      icon_color: '#12a15b',
      describe: '投标、履约等保证金的登记',
      form: bondForm,
    })
    addApplication(world, {
      ...builtIn('guaranteeHandle/guaranteeHandleIndex'),
      app_name: GUARANTEE,
      app_group: MONEY,
      icon_url: 'icon-contract',
      icon_color: '#7b61ff',
      describe: '向银行办理保函，登记费用',
      form: guaranteeForm,
    })
    world.bringbacks.set('guarantee_apply', pickGuaranteeRequest)
    seedBonds(world)
  },

  answers: {
    api: {
      'POST /application/assure/apply': bondRecords.save,
      'POST /application/assure/list': bondRecords.list,
      'POST /application/assure/item': (call) => bondRecords.view(asCallTo(BOND, call)),
      'POST /application/assure/delete': (call) => bondRecords.remove(asCallTo(BOND, call), 'ids'),

      'POST /application/guaranteeHandle/apply': guarantees.save,
      'POST /application/guaranteeHandle/list': guarantees.list,
      'GET /application/guaranteeHandle/item': guarantees.view,
      'POST /application/guaranteeHandle/delete': (call) => guarantees.remove(call, 'ids'),
    },
  },
} satisfies Area
