import { oneOf, type Area } from '../call.ts'

export const versionsArea: Area = {
  'GET /admin/edition_log/app_version'(call) {
    oneOf(call, 'platform', ['ios', 'android'])
    return { data: call.world.appVersions }
  },
}
