import { get, write } from '../bindings'

/** Who sees what on the project tab. */
export const projectAuthorityApi = {
  getProjectAuthority: get('/api/project_authority/index', 'loading'),
  postProjectAuthoritySave: write('/api/project_authority/save', 'loading', 'restoast'),
  api_delExampleProject: write('/api/project_catalog/close', 'loading', 'restoast'),
}
