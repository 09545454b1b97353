import { fields, oneOf, text } from '../../frame/fields.ts'
import type { Service } from '../../frame/service.ts'
import { hasBlocked } from './blocks.ts'

/** Tells chat partners who are online what the user is doing, such as typing. Nothing is stored. */
export const actions: Service = {
  path: '/chat/api',
  start(_http, { state, socket }) {
    socket.on('message.action', ({ userId: senderUserId, read, accept }) => {
      const { receiverUserId, type } = read(
        fields({ receiverUserId: text, type: oneOf('typing', 'image', 'audio', 'video', 'file', 'stop') }),
      )
      accept()
      if (hasBlocked(state, receiverUserId, senderUserId)) return
      socket.send(receiverUserId, 'receive.message.action', { senderUserId, receiverUserId, type })
    })
  },
}
