import { fields, list, nullable, text, whole } from '../frame/fields.ts'
import { Refusal } from '../frame/refusal.ts'
import { type Frame, readBody, readQuery, type Service } from '../frame/service.ts'
import type { State } from '../frame/state.ts'
import { athlete, coach } from '../people/first_people.ts'
import { portraitOf } from '../people/portraits.ts'
import type { StoredFile } from './stored_file.ts'

const imageFields = fields({
  file_id: text,
  file_path: text,
  total_size: whole,
  mime_type: text,
  blur_hash: text,
})

interface Profile {
  name: string
  userName: string | null
  bio: string | null
  /** Newest first. */
  images: ReturnType<typeof imageFields>[]
  updatedAt: number
}

const imagesAllowed = 10

const profilesIn = (state: State, now: number) => {
  const fresh = (userId: string) => ({ bio: null, images: [portraitOf(userId)], updatedAt: now })
  return state.table<Profile>('profiles', [
    [
      coach.id,
      { ...fresh(coach.id), name: coach.name, userName: 'niloofar', bio: 'مربی بدنسازی و آمادگی جسمانی' },
    ],
    [athlete.id, { ...fresh(athlete.id), name: athlete.name, userName: 'arash' }],
  ])
}

export function introduce(
  state: State,
  userId: string,
  profile: Pick<Profile, 'name' | 'userName' | 'bio'>,
  now: number,
) {
  profilesIn(state, now).set(userId, { ...profile, images: [portraitOf(userId)], updatedAt: now })
}

function checkPhoto(file: StoredFile | undefined, userId: string) {
  if (!file) throw new Refusal('chat.profile.gallery.file_missing', 404)
  if (file.ownerId !== userId) throw new Refusal('chat.profile.gallery.file_owner', 403)
  if (file.completedAt === null) throw new Refusal('chat.profile.gallery.upload_incomplete', 409)
  const isShown = file.isPublic && file.mimeType.startsWith('image/')
  if (!isShown) throw new Refusal('chat.profile.gallery.invalid_image')
}

type Place = Pick<Frame, 'accounts' | 'state' | 'now'>

const storedProfile = ({ accounts, state, now }: Place, userId: string): Profile =>
  profilesIn(state, now()).get(userId) ?? {
    name: '',
    userName: null,
    bio: null,
    images: [],
    updatedAt: accounts.get(userId).createdAt,
  }

/** Returns undefined if there has never been such a user. */
export function publicProfileOf(place: Place, userId: string) {
  const account = place.accounts.find(userId)
  if (!account) return undefined
  const { name, userName, bio, images, updatedAt } = storedProfile(place, userId)
  const isDeleted = account.deletedAt !== null
  return {
    user_id: userId,
    is_deleted: isDeleted,
    deleted_at: account.deletedAt,
    name: isDeleted ? '' : name,
    updated_at: account.deletedAt ?? updatedAt,
    mobile_number: null,
    user_name: isDeleted ? null : userName,
    bio: isDeleted ? null : bio,
    images: isDeleted ? [] : images,
  }
}

/** The chat profiles, which everybody can see, and the users' changes to them. */
export const profiles: Service = {
  path: '/chat/api',
  start(http, frame) {
    const { accounts, state, signedIn, now } = frame
    const profiles = profilesIn(state, now())
    const files = state.table<StoredFile>('files')

    const profileOf = (userId: string) => storedProfile(frame, userId)
    const publicProfile = (userId: string) => publicProfileOf(frame, userId)

    const change = (userId: string, changes: Partial<Profile>) =>
      profiles.set(userId, { ...profileOf(userId), ...changes, updatedAt: now() })

    const ownerOf = (userName: string) =>
      [...profiles].find(
        ([userId, profile]) =>
          profile.userName?.toLowerCase() === userName.toLowerCase() &&
          accounts.get(userId).deletedAt === null,
      )?.[0]

    http.get('/public/profiles/username/:userName', (c) => {
      const owner = ownerOf(c.req.param('userName'))
      if (owner === undefined) throw new Refusal('error.user_not_found', 404)
      return c.text(owner)
    })

    http.get('/public/profiles/:userId', (c) => {
      const profile = publicProfile(c.req.param('userId'))
      if (!profile) throw new Refusal('error.user_not_found', 404)
      return c.json(profile)
    })

    http.post('/public/profiles/batch', (c) => {
      const { user_ids } = readBody(c, fields({ user_ids: list(text, 50) }))
      return c.json({
        profiles: user_ids.map(publicProfile).filter((profile) => profile !== undefined),
        missing_user_ids: user_ids.filter((userId) => !accounts.find(userId)),
        failed_user_ids: [],
      })
    })

    http.put('/profile', signedIn, (c) => {
      const given = readBody(c, fields({ full_name: nullable(text), bio: nullable(text) }))
      const { name, bio } = profileOf(c.var.session.userId)
      change(c.var.session.userId, { name: given.full_name ?? name, bio: given.bio ?? bio })
      return c.body(null, 204)
    })

    http.get('/profile/username/available', signedIn, (c) => {
      const { user_name } = readQuery(c, fields({ user_name: text }))
      const owner = ownerOf(user_name)
      return c.json({ available: owner === undefined || owner === c.var.session.userId })
    })

    http.put('/profile/username', signedIn, (c) => {
      const { user_name } = readBody(c, fields({ user_name: text }))
      if (!/^[a-z][a-z0-9]{2,19}$/i.test(user_name)) throw new Refusal('chat.username.invalid')
      const owner = ownerOf(user_name)
      if (owner !== undefined && owner !== c.var.session.userId) throw new Refusal('chat.username.taken', 409)
      change(c.var.session.userId, { userName: user_name })
      return c.body(null, 204)
    })

    http.post('/profile/gallery', signedIn, (c) => {
      const image = readBody(c, imageFields)
      checkPhoto(files.get(image.file_id), c.var.session.userId)
      const { images } = profileOf(c.var.session.userId)
      const others = images.filter(({ file_id }) => file_id !== image.file_id)
      if (others.length >= imagesAllowed) throw new Refusal('chat.profile.gallery.limit')
      change(c.var.session.userId, { images: [image, ...others] })
      return c.body(null, 204)
    })

    http.delete('/profile/gallery/:fileId', signedIn, (c) => {
      const { images } = profileOf(c.var.session.userId)
      const others = images.filter(({ file_id }) => file_id !== c.req.param('fileId'))
      if (others.length === images.length) throw new Refusal('chat.profile.gallery.file_missing', 404)
      change(c.var.session.userId, { images: others })
      return c.body(null, 204)
    })
  },
}
