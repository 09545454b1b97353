import { describe, expect, it } from 'vitest'
import { openMemoryAppDatabase } from '@/infrastructure/database/memory_app_database'
import { type FetchedProfile, UserProfileDao } from './user_profile_dao'

const id = 'a'.repeat(36)

const profile = (values: Partial<FetchedProfile> = {}): FetchedProfile => ({
  userId: id,
  name: 'Sara',
  userName: 'sara',
  bio: null,
  imageJson: null,
  updatedAt: 1,
  isDeleted: false,
  fetchedAt: 2,
  ...values,
})

const open = () => new UserProfileDao(openMemoryAppDatabase())

describe('UserProfileDao', () => {
  it('creates a profile, and later changes only the fields that an answer contains', async () => {
    const profiles = open()
    const created = await profiles.upsertProfile(profile({ bio: 'runner' }), { expectedRevision: 0 })
    expect(created).toMatchObject({
      chat_revision: 1,
      security_name_revision: 0,
      image_json: '[]',
      chat_fetched_at: 2,
    })
    await profiles.upsertProfile(profile({ imageJson: '[1]' }))
    const name = { fullName: 'Sara Ahmadi', fetchedAt: 3, expectedRevision: 0 }
    await profiles.saveSecurityName(id, name, () => true)
    expect(await profiles.upsertProfile(profile({ userName: null, fetchedAt: null }))).toEqual({
      user_id: id,
      is_deleted: 0,
      chat_revision: 3,
      security_name_revision: 1,
      security_full_name: 'Sara Ahmadi',
      chat_fetched_at: 2,
      security_name_fetched_at: 3,
      name: 'Sara',
      user_name: null,
      bio: null,
      image_json: '[1]',
      updated_at: 1,
    })
  })

  it('drops an answer that is outdated or not wanted any more', async () => {
    const profiles = open()
    const unwanted = { canWrite: () => false }
    const name = { fullName: 'Late', fetchedAt: 1, expectedRevision: 0 }
    expect(await profiles.saveSecurityName(id, name, () => true)).toBeNull()
    expect(await profiles.upsertProfile(profile(), { expectedRevision: 1 })).toBeNull()
    expect(await profiles.upsertProfile(profile(), unwanted)).toBeNull()
    expect(await profiles.getByUserId(id)).toBeNull()

    const answers = ['first', 'second'].map((text) =>
      profiles.upsertProfile(profile({ name: text }), { expectedRevision: 0 }),
    )
    expect(await Promise.all(answers)).toMatchObject([{ name: 'first' }, null])
    await profiles.saveSecurityName(id, name, () => true)
    expect(await profiles.saveSecurityName(id, name, () => true)).toBeNull()
    expect(await profiles.markDeleted(id, unwanted.canWrite)).toBeNull()
  })

  it('keeps a deleted user as deleted', async () => {
    const profiles = open()
    await profiles.upsertProfile(profile({ bio: 'runner' }))
    const deleted = await profiles.upsertProfile(profile({ isDeleted: true }))
    expect(deleted).toMatchObject({
      is_deleted: 1,
      chat_revision: 2,
      security_name_revision: 1,
      name: '—',
      bio: null,
      chat_fetched_at: 2,
    })
    expect(await profiles.markDeleted(id)).toEqual(deleted)
    expect(await profiles.upsertProfile(profile())).toEqual(deleted)
    const name = { fullName: 'Sara', fetchedAt: 1, expectedRevision: 1 }
    expect(await profiles.saveSecurityName(id, name, () => true)).toEqual(deleted)
    await profiles.updateProfile(id, { name: 'Sara', userName: null, bio: null, updatedAt: 9 })
    expect(await profiles.getByUserIds([id, 'unknown'])).toEqual([deleted])
  })

  it('changes only the fields that the user has edited, and creates no row', async () => {
    const profiles = open()
    const edit = { name: 'Sara A.', userName: null, bio: null, updatedAt: 9 }
    await profiles.updateProfile(id, edit)
    expect(await profiles.getByUserIds([id])).toEqual([])
    await profiles.upsertProfile(profile({ bio: 'runner' }))
    await profiles.updateProfile(id, edit)
    expect(await profiles.getByUserId(id)).toMatchObject({
      name: 'Sara A.',
      user_name: 'sara',
      bio: 'runner',
      updated_at: 9,
      chat_revision: 2,
    })
  })
})
