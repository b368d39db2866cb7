import { oneOf, signedInUser, text, type Area, type Call } from '../call.ts'

const guideName = (call: Call) =>
  oneOf(call, 'guide_name', ['mainIndex', 'mainWorkbench', 'mainProject', 'mainMine'])

export const guidesArea: Area = {
  'POST /api/guide/getRecord'(call) {
    const name = guideName(call)
    return { data: signedInUser(call).guideLogs.filter(({ guide_name }) => guide_name === name) }
  },

  'POST /api/guide/addGuide'(call) {
    signedInUser(call).guideLogs.push({
      device: text(call, 'device'),
      guide_type: oneOf(call, 'guide_type', ['common']),
      guide_name: guideName(call),
    })
    return {}
  },
}
