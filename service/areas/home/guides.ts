import { oneOf, signedInUser, text, type Answers, type Call } from '../../call.ts'

const guideName = (call: Call) =>
  oneOf(call, 'guide_name', ['mainIndex', 'mainWorkbench', 'mainProject', 'mainMine'])

export const guideAnswers: Answers = {
  'POST /api/guide/getRecord'(call) {
    const user = signedInUser(call)
    const name = guideName(call)
    const seen = call.world.guideLogs.filter(
      ({ userId, guide_name }) => userId === user.id && guide_name === name,
    )
    return { data: seen.map(({ userId, ...log }) => log) }
  },

  'POST /api/guide/addGuide'(call) {
    call.world.guideLogs.push({
      userId: signedInUser(call).id,
      device: text(call, 'device'),
      guide_type: oneOf(call, 'guide_type', ['common']),
      guide_name: guideName(call),
    })
    return {}
  },
}
