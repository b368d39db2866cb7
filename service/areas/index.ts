import { accounts } from './accounts/index.ts'
import { applications } from './applications/index.ts'
import { attendance } from './attendance/index.ts'
import { bonds } from './bonds/index.ts'
import { budgets } from './budgets/index.ts'
import { companies } from './companies/index.ts'
import { construction } from './construction/index.ts'
import { dictionary } from './dictionary/index.ts'
import { files } from './files/index.ts'
import { help } from './help/index.ts'
import { home } from './home/index.ts'
import { invoices } from './invoices/index.ts'
import { messages } from './messages/index.ts'
import { notices } from './notices/index.ts'
import { outsiders } from './outsiders/index.ts'
import { projects } from './projects/index.ts'
import { projectFigures } from './projects/projectFigures.ts'
import { records } from './records/index.ts'
import { reports } from './reports/index.ts'
import { shop } from './shop/index.ts'
import { staff } from './staff/index.ts'
import { videos } from './videos/index.ts'
import { workers } from './workers/index.ts'

/** Each one's seed finds the data of those before it. */
export const AREAS = [
  accounts,
  companies,
  dictionary,
  projects,
  construction,
  files,
  home,
  messages,
  notices,
  applications,
  records,
  outsiders,
  invoices,
  projectFigures,
  staff,
  attendance,
  workers,
  budgets,
  bonds,
  reports,
  shop,
  videos,
  help,
] as const
