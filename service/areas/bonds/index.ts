// Bonds for bids and contracts, and the guarantees that stand in for them.
import { Refusal, signedInUser, type Area, type Call } from '../../call.ts'
import { addApplication, builtIn, MONEY } from '../applications/seed.ts'
import { builtInRecords } from '../records/builtIn.ts'
import { BOND, bondForm } from './forms.ts'
import { seedBonds } from './seed.ts'

const bondRecords = builtInRecords()

/** Two requests name neither the caller nor the application, which their token and their path tell. */
function asBondCall(call: Call): Call {
  const { id: uid, currentCompanyId } = signedInUser(call)
  const application = call.world.applications.find(
    ({ app_name, companyId }) => app_name === BOND && companyId === currentCompanyId,
  )
  if (!application) throw new Refusal('应用不存在')
  return { ...call, fields: { ...call.fields, uid, ca_id: application.ca_id } }
}

export const bonds = {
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
    seedBonds(world)
  },

  answers: {
    api: {
      'POST /application/assure/apply': bondRecords.save,
      'POST /application/assure/list': bondRecords.list,
      'POST /application/assure/item': (call) => bondRecords.view(asBondCall(call)),
      'POST /application/assure/delete': (call) => bondRecords.remove(asBondCall(call), 'ids'),
    },
  },
} satisfies Area
