// What the projects' pages show: computed from the records of all applications, for the caller's company only.
import type { Area } from '../../call.ts'
import { addApplication } from '../applications/seed.ts'
import { seedBusiness } from './business.ts'
import { catalogAnswers } from './catalog.ts'
import { BUSINESS_FORMS } from './forms.ts'
import { invoiceAnswers } from './invoices.ts'
import { listAnswers } from './lists.ts'
import { overviewAnswers } from './overview.ts'
import { partnerAnswers } from './partners.ts'
import { rightAnswers, seedRights } from './rights.ts'

/** The phones know the documents' application by this. */
const DOCUMENTS_APP = '244119239865892865'

/**
 * The world starts with empty lists, which `seed` fills; the answers work out their figures from
 * that world on each call.
 */
export const projectFigures = {
  world: () => ({
    projectAuthorities: [],
    budgets: [],
  }),

  seed(world) {
    for (const [app_name, app_group, icon, describe, form] of BUSINESS_FORMS)
      addApplication(world, {
        app_name,
        app_group,
        icon_url: `icon-${icon}`,
        icon_color: '#5b6b86',
        describe,
        form,
        ...(form.reply_title && { list_type: 'list_img' }),
      })
    // Looks through the applications present at this moment, so it has to run after the one it
    // renames has been added.
    for (const application of world.applications)
      if (application.app_name === '工程资料') application.app_id = DOCUMENTS_APP
    // Goes through the companies, users and memberships that are already in the world; a company
    // added later would get no entry, and its projects would be open to administrators only.
    seedRights(world)
    seedBusiness(world)
  },

  answers: {
    api: {
      ...rightAnswers,
      ...catalogAnswers,
      ...overviewAnswers,
      ...listAnswers,
      ...partnerAnswers,
      ...invoiceAnswers,
    },
  },
} satisfies Area
