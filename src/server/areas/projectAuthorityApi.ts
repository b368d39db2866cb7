import { get, write } from '../bindings'
import type { ProjectQuery } from '../types'

/** Who sees what on the project tab. */
export const projectAuthorityApi = {
  getProjectAuthority: get('/api/project_authority/index', 'loading'),
  postProjectAuthoritySave: write('/api/project_authority/save', 'loading', 'restoast'),
  api_delExampleProject: write<ProjectQuery>('/api/project_catalog/close', 'loading', 'restoast'),
}
