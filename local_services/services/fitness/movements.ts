/*
 * Serves the routes for movement categories, movements and their pictures and videos. Most
 * handlers follow one path: read the group from the request, open the user's library for it with
 * `libraryFor`, and look up the category or movement inside that library, so that entries of
 * others are not found. Changes are made directly on the objects from the tables. The last two
 * routes get no group; they search the whole table and compare the creator themselves.
 */
import { digits, fields, oneOf, text, textOf, truth, uuid } from '../../frame/fields.ts'
import { found, Refusal } from '../../frame/refusal.ts'
import { type Frame, readBody, readQuery, type Service } from '../../frame/service.ts'
import type { Session } from '../../people/sessions.ts'
import { enterLibrary } from './access.ts'
import { assignmentsIn } from './assignment.ts'
import { Attachments, attachmentFields } from './attachments.ts'
import {
  type Movement,
  type MovementCategory,
  type MovementLibrary,
  movementsIn,
} from './movement_library.ts'
import { numberedPage } from './pages.ts'
import { programsIn } from './program.ts'
import { rowsOf } from './program_tree.ts'

/**
 * The small part of a request context that `libraryFor` needs, so handlers of different routes can
 * all pass theirs.
 */
interface Asking {
  req: { method: string }
  var: { session: Session }
}

const inGroup = fields({ groupId: text })

/** Whether another entry has the name already, regardless of case and of spaces around `name`. */
const isTaken = (name: string, others: { id: string; name: string }[], ownId?: string): boolean =>
  others.some((one) => one.id !== ownId && one.name.toLowerCase() === name.trim().toLowerCase())

/** Returns how many programs and assignments contain the movement. */
function usesOf({ state }: Pick<Frame, 'state'>, id: string): number {
  // Assignments carry sessions of their own, so they are searched beside the programs. A program
  // that contains the movement in five rows still counts once.
  const trained = [...programsIn(state).values(), ...assignmentsIn(state).values()]
  return trained.filter(({ sessions }) => rowsOf(sessions).some((row) => row.movementId === id)).length
}

/** The movements of coaches, which are sorted into categories and have pictures and videos. */
export const movements: Service = {
  path: '/fitness/api/v1',
  start(http, frame) {
    const { state, signedIn } = frame
    const all = movementsIn(state)
    const filesOf = ({ attachments }: Movement) => new Attachments(frame, attachments)

    // The last argument tells whether the request may change something, which is assumed for all
    // methods but GET.
    const libraryFor = (c: Asking, groupId: string) =>
      enterLibrary(frame, c.var.session.userId, groupId, c.req.method !== 'GET')

    // The number of movements is not stored but counted for each answer, so it cannot fall out of
    // step with the table.
    const shownCategory = (library: MovementLibrary, { id, name, orderId }: MovementCategory) => ({
      id,
      name,
      orderId,
      movementCount: library.movements.filter((one) => one.movementCategoryId === id).length,
    })

    http.get('/Workouts/movement-categories', signedIn, (c) => {
      const library = libraryFor(c, readQuery(c, inGroup).groupId)
      return c.json(library.categories.map((category) => shownCategory(library, category)))
    })

    http.post('/Workouts/movement-categories', signedIn, (c) => {
      const { groupId, name } = readBody(c, fields({ groupId: text, name: textOf(1, 200) }))
      const library = libraryFor(c, groupId)
      // Names must differ within one library; another user or group can have a category of the
      // same name.
      if (isTaken(name, library.categories)) throw new Refusal('workout.movement.category_duplicate')
      return c.json(shownCategory(library, library.addCategory(name)))
    })

    http.put('/Workouts/movement-categories/:categoryId', signedIn, (c) => {
      const { groupId, name } = readBody(c, fields({ groupId: text, name: textOf(1, 200) }))
      const library = libraryFor(c, groupId)
      const category = library.category(c.req.param('categoryId'))
      // The category's own id is left out of the comparison. Otherwise a change from 'legs' to
      // 'Legs' would be refused as a duplicate of itself.
      if (isTaken(name, library.categories, category.id)) {
        throw new Refusal('workout.movement.category_duplicate')
      }
      category.name = name
      return c.json(shownCategory(library, category))
    })

    http.delete('/Workouts/movement-categories/:categoryId', signedIn, (c) => {
      const library = libraryFor(c, readQuery(c, inGroup).groupId)
      const category = library.category(c.req.param('categoryId'))
      // A category that still has movements stays, because they would otherwise point to a
      // category that no longer exists.
      if (shownCategory(library, category).movementCount > 0) {
        throw new Refusal('movement_category.not_empty', 409)
      }
      library.deleteCategory(category.id)
      return c.body(null, 204)
    })

    http.get('/Workouts/movements', signedIn, (c) => {
      const { groupId, movementCategoryId, page } = readQuery(
        c,
        fields({ groupId: text, movementCategoryId: uuid, page: digits, pageSize: oneOf('100') }),
      )
      const library = libraryFor(c, groupId)
      // Looking up the category first turns an unknown id into an error instead of an empty page.
      const category = library.category(movementCategoryId)
      const inside = library.movements.filter((one) => one.movementCategoryId === category.id)
      // Pages count from 1. With 250 movements, page 2 has more behind it, as 250 > 200, and page
      // 3 has not. With exactly 200, page 2 is the last.
      return c.json({ items: numberedPage(inside, page, 100), hasMore: inside.length > page * 100 })
    })

    http.post('/Workouts/movements', signedIn, (c) => {
      const { groupId, movementCategoryId, name } = readBody(
        c,
        fields({ groupId: text, movementCategoryId: uuid, name: textOf(1, 200) }),
      )
      const library = libraryFor(c, groupId)
      const category = library.category(movementCategoryId)
      // Names are compared within the category, so the same name can appear in two categories.
      const inside = library.movements.filter((one) => one.movementCategoryId === category.id)
      if (isTaken(name, inside)) throw new Refusal('workout.movement.duplicate')
      return c.json(library.addMovement(category.id, name))
    })

    http.put('/Workouts/movements/:movementId', signedIn, (c) => {
      const { groupId, name } = readBody(c, fields({ groupId: text, name: textOf(1, 200) }))
      const library = libraryFor(c, groupId)
      const movement = library.movement(c.req.param('movementId'))
      // The category is taken from the stored movement, since this route changes nothing but the
      // name.
      const inside = library.movements.filter((one) => one.movementCategoryId === movement.movementCategoryId)
      if (isTaken(name, inside, movement.id)) throw new Refusal('workout.movement.duplicate')
      movement.name = name.trim()
      return c.json(movement)
    })

    http.get('/Workouts/movements/:movementId/usage', signedIn, (c) => {
      const library = libraryFor(c, readQuery(c, inGroup).groupId)
      return c.json({ totalReferences: usesOf(frame, library.movement(c.req.param('movementId')).id) })
    })

    http.delete('/Workouts/movements/:movementId', signedIn, (c) => {
      const library = libraryFor(c, readQuery(c, inGroup).groupId)
      const movement = library.movement(c.req.param('movementId'))
      // Must come before anything is deleted: programs and assignments refer to the movement by
      // its id, and a refusal has to leave its files in place.
      if (usesOf(frame, movement.id) > 0) throw new Refusal('movement.in_use', 409)
      // The copy is needed because `delete` shortens the array during the loop. The movement
      // itself goes last, after its files.
      for (const { id } of [...movement.attachments]) filesOf(movement).delete(id)
      all.delete(movement.id)
      return c.body(null, 204)
    })

    http.post('/Workouts/movements/:movementId/attachments', signedIn, (c) => {
      // Group and primary flag are taken out, because `add` copies everything in `given` into the
      // stored attachment.
      const { groupId, isPrimary, ...given } = readBody(
        c,
        fields({ ...attachmentFields, isPrimary: truth, groupId: text }),
      )
      const { userId } = c.var.session
      const movement = libraryFor(c, groupId).movement(c.req.param('movementId'))
      // The answer is the whole movement and not just the new attachment, since a new primary one
      // takes the flag from another. Sending the same file again adds nothing and leaves the flags
      // as they are.
      filesOf(movement).add(userId, given, isPrimary)
      return c.json(movement)
    })

    http.put('/Workouts/movements/:movementId/attachments/:attachmentId/primary', signedIn, (c) => {
      const library = libraryFor(c, readQuery(c, inGroup).groupId)
      const movement = library.movement(c.req.param('movementId'))
      // Clears the flag on the other attachments, so one primary attachment remains.
      filesOf(movement).prefer(c.req.param('attachmentId'))
      return c.json(movement)
    })

    http.delete('/Workouts/movements/:movementId/attachments/:attachmentId', signedIn, (c) => {
      const library = libraryFor(c, readQuery(c, inGroup).groupId)
      const movement = library.movement(c.req.param('movementId'))
      // If the primary attachment is deleted, the first remaining one takes its place, which
      // clients see in the returned movement.
      filesOf(movement).delete(c.req.param('attachmentId'))
      return c.json(movement)
    })

    http.post('/Workouts/movements/:movementId/uploads/:fileId/discard', signedIn, (c) => {
      const { userId } = c.var.session
      // The request names no group, so no library can be opened. An unknown movement and one of
      // another user therefore get different refusals here.
      const movement = found(all.get(c.req.param('movementId')))
      if (movement.createdByPersonId !== userId) throw new Refusal('errors.forbidden', 403)
      filesOf(movement).discard(userId, c.req.param('fileId'))
      return c.body(null, 204)
    })

    // Athletes may see the pictures and videos of all movements in their programs.
    http.get('/Workouts/movement-attachments/:attachmentId/access-token', signedIn, (c) => {
      const { userId } = c.var.session
      const id = c.req.param('attachmentId')
      // An attachment id comes without its movement, so the movements of all users are searched
      // for it.
      const movement = found(
        [...all.values()].find(({ attachments }) => attachments.some((one) => one.id === id)),
      )
      // A function, so that the assignments are searched only when the user did not create the
      // movement.
      const isTrained = () =>
        [...assignmentsIn(state).values()].some(
          ({ athleteId, sessions }) =>
            athleteId === userId && rowsOf(sessions).some((row) => row.movementId === movement.id),
        )
      if (movement.createdByPersonId !== userId && !isTrained()) throw new Refusal('errors.forbidden', 403)
      // The token is issued to the user who asks, not to the creator of the movement.
      return c.json(filesOf(movement).token(userId, id))
    })
  },
}
