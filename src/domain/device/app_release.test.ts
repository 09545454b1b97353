/*
 * Checks how an installed build is compared with the newest release, and which language of the
 * release notes is chosen.
 */
import { expect, it } from 'vitest'
import { type AppVersionInfo, decideUpdate, releaseNotesIn, type UpdatePriority } from './app_release'

const installed = { versionName: '1.0.0', versionCode: 3, packageName: 'app', flavor: 'production' }
const release = (changes: Partial<AppVersionInfo>): AppVersionInfo => ({
  versionName: '1.0.0',
  versionCode: 3,
  minSupportedVersionCode: 1,
  downloadUrl: '',
  releaseNotes: {},
  ...changes,
})

// Version codes decide first: code 0 gives 'none' even though the minimum of 5 is above the
// installed 3, and code 2 gives 'none' despite the name 2.0.0. Names count only when the codes are
// equal, as in the rows that leave `versionCode` at 3.
it.each<[UpdatePriority, Partial<AppVersionInfo>]>([
  ['none', { versionCode: 0, minSupportedVersionCode: 5 }],
  ['forced', { versionCode: 4, minSupportedVersionCode: 4 }],
  ['flexible', { versionCode: 4 }],
  ['none', { versionCode: 2, versionName: '2.0.0' }],
  ['flexible', { versionName: 'v1.0.1' }],
  ['flexible', { versionName: '1.10' }],
  ['none', { versionName: 'V1.0.0+7' }],
  ['none', { versionName: '1.0.0-beta' }],
  ['none', { versionName: '' }],
])('an update is %s for %o', (priority, changes) => {
  expect(decideUpdate(installed, release(changes)).priority).toBe(priority)
})

it('release notes come in the given language, otherwise in English or in any other', () => {
  const notes = (releaseNotes: Record<string, string>) => releaseNotesIn('fa', release({ releaseNotes }))
  expect([notes({ en: 'a', fa: 'b' }), notes({ tr: 'c', en: 'a' }), notes({ tr: 'c' }), notes({})]).toEqual([
    'b',
    'a',
    'c',
    '',
  ])
})
