import { get, post } from '../bindings'

/** Who sees what on the project tab. */
export const projectAuthorityApi = {
  getProjectAuthority: get('/api/project_authority/index', 'loading'),
  postProjectAuthoritySave: post('/api/project_authority/save', 'loading', 'restoast'),
  api_delExampleProject: post('/api/project_catalog/close', 'loading', 'restoast'),
}
