import { oneOf, signedInUser, type Area } from '../call.ts'

export const messagesArea: Area = {
  'POST /ms/msg/setAllMessagesRead'(call) {
    const user = signedInUser(call)
    oneOf(call, 'uid', [user.id])
    user.unreadSystemMessages = 0
    return {}
  },
}
