/*
 * Shows how the app starts: the coach's home, a start that fails to load the key, and the offer of
 * an update. The last two order their answers from the services before phone.open, since the app
 * may ask as soon as it starts.
 */
import { coach } from '../../local_services/people/first_people'
import { proveNumber, signIn } from '../phone/sign_in'
import type { Screens } from './look'

export const screens: Screens = {
  home: (phone) => signIn(phone, coach),
  home_not_ready: async (phone) => {
    // The 429 below makes the app report an error, so it is announced beforehand.
    phone.expectError('rate_limit_exceeded')
    phone.services.faults.order({
      method: 'GET',
      path: '/security/api/v1/UserIdentity/PrivateKey',
      answer: { status: 429 },
    })
    await phone.open()
    await proveNumber(phone, coach)
    await phone.see('label.try_again')
  },
  update_offered: async (phone) => {
    // Both languages are given, so the same answer suits a phone in either.
    const releaseNotes = {
      fa: 'تمرین بدون اینترنت و نمودار اندازه‌ها.',
      en: 'Training without a network, and a chart of your measurements.',
    }
    phone.services.faults.order({
      method: 'GET',
      path: '/platform/api/v1/AppVersions/check',
      answer: { status: 200, body: { latestVersionName: '1.1.0', latestVersionCode: 2, releaseNotes } },
    })
    await phone.open()
    await phone.tap('label.update_now')
    await phone.see('label.update_not_here_yet')
  },
}
