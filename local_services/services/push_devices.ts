import { fields, matching, oneOf, text, uuid, whole } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { readBody, type Service } from '../frame/service.ts'
import { pushRegistrationsIn } from './push.ts'

const secret = matching(/^[A-Za-z0-9_-]{43}=$/)

const registrationFields = fields({
  installationId: uuid,
  installationSecret: secret,
  pushIdentifier: text,
  identifierType: oneOf('Fid'),
  platform: oneOf('Android'),
  appVersion: text,
  revision: whole,
  registrationVersion: uuid,
  generation: whole,
  revocationSecret: secret,
})

/** Registers installations that want push messages for an account. */
export const pushDevices: Service = {
  path: '/notification/api/notifications',
  start(http, { state, signedIn }) {
    const registrations = pushRegistrationsIn(state)

    http.post('/devices', signedIn, (c) => {
      const registration = readBody(c, registrationFields)
      const isForeign = [...registrations.values()].some(
        ({ installationId, installationSecret }) =>
          installationId === registration.installationId &&
          installationSecret !== registration.installationSecret,
      )
      if (isForeign) throw new Refusal('notifications.errors.installation_already_registered', 409)

      const key = `${c.var.session.userId}/${registration.installationId}`
      const known = registrations.get(key)
      if (known && (known.generation > registration.generation || known.revision > registration.revision)) {
        throw new Refusal('notifications.errors.stale_registration', 409)
      }
      registrations.set(key, registration)
      return c.json({ registrationVersion: registration.registrationVersion })
    })

    // Needs no access token, because installations also revoke their registrations after the user has signed out.
    http.delete('/devices', (c) => {
      const { installationId, registrationVersion } = readBody(
        c,
        fields({ installationId: uuid, registrationVersion: uuid }),
      )
      for (const [key, registration] of registrations) {
        if (registration.registrationVersion !== registrationVersion) continue
        const right = `DeviceRevocation ${installationId}:${registrationVersion}:${registration.revocationSecret}`
        if (c.req.header('authorization') !== right)
          throw new Refusal('notifications.errors.invalid_device', 403)
        registrations.delete(key)
      }
      return c.body(null, 204)
    })
  },
}
