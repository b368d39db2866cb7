import { change, get } from '../bindings'
import type { ProjectAuthority, ProjectAuthorityForm, ProjectQuery } from '../types'

/** Who sees what on the project tab. */
export const projectAuthorityApi = {
  getProjectAuthority: get<undefined, ProjectAuthorityForm>('/api/project_authority/index', 'loading'),
  postProjectAuthoritySave: change<ProjectAuthority>('/api/project_authority/save', 'loading', 'restoast'),
  api_delExampleProject: change<ProjectQuery>('/api/project_catalog/close', 'loading', 'restoast'),
}
