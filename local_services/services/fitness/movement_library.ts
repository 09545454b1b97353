/*
 * Keeps movements and their categories in two tables that all users share, and shows each library
 * the entries of its owner and group. A `MovementLibrary` holds no entries itself: it filters the
 * tables at each access, so several objects for the same owner and group see the same content.
 * Creating one for the first time can fill it with the starting movements.
 */
import { randomUUID } from 'node:crypto'
import { found, Refusal } from '../../frame/refusal.ts'
import type { State } from '../../frame/state.ts'
import { attachmentsOf } from '../../people/movement_pictures.ts'
import { bodybuilding, sports } from '../../people/sports.ts'
import { startingMovements } from '../../people/starting_movements.ts'
import type { Attachment } from './attachments.ts'

export interface Movement {
  id: string
  name: string
  createdByPersonId: string
  groupId: string
  movementCategoryId: string
  attachments: Attachment[]
}

export interface MovementCategory {
  id: string
  ownerId: string
  groupId: string
  name: string
  orderId: number
}

/** The movements of one user, usually a coach, for one group of sports, sorted into categories. */
export class MovementLibrary {
  constructor(
    private readonly state: State,
    readonly ownerId: string,
    readonly groupId: string,
  ) {
    // Refuses the id of a single sport, which clients could send by mistake, because it looks like that of a group.
    if (!sports.some(({ group }) => group.id === groupId)) throw new Refusal('workspace.invalid_group')
    const opened = state.table<boolean>('opened_movement_libraries')
    const name = `${ownerId}/${groupId}`
    // The mark outlives the content. Users who delete the starting movements do not get them back
    // at the next request.
    if (opened.has(name)) return
    opened.set(name, true)
    // Libraries for other groups of sports start empty.
    if (groupId === bodybuilding.group.id) this.fill()
  }

  get categories(): MovementCategory[] {
    return [...categoriesIn(this.state).values()]
      .filter((one) => this.owns(one.ownerId, one.groupId))
      .toSorted((one, other) => one.orderId - other.orderId)
  }

  get movements(): Movement[] {
    return [...movementsIn(this.state).values()].filter((one) =>
      this.owns(one.createdByPersonId, one.groupId),
    )
  }

  category(id: string): MovementCategory {
    // Searches this library alone, so the id of another owner's category counts as not found.
    return found(this.categories.find((one) => one.id === id))
  }

  movement(id: string): Movement {
    return found(this.movements.find((one) => one.id === id))
  }

  addCategory(name: string): MovementCategory {
    // One above the highest number, not the count: after 1, 2 and 5 comes 6. The 0 makes the first
    // category number 1.
    const orderId = Math.max(0, ...this.categories.map((one) => one.orderId)) + 1
    const category = { id: randomUUID(), ownerId: this.ownerId, groupId: this.groupId, name, orderId }
    categoriesIn(this.state).set(category.id, category)
    return category
  }

  /**
   * Leaves the movements alone. Callers must make sure first that the category belongs to this
   * library and is empty.
   */
  deleteCategory(id: string) {
    categoriesIn(this.state).delete(id)
  }

  addMovement(movementCategoryId: string, name: string, attachments: Attachment[] = []): Movement {
    const { ownerId: createdByPersonId, groupId } = this
    const id = randomUUID()
    const movement = { id, name, createdByPersonId, groupId, movementCategoryId, attachments }
    movementsIn(this.state).set(id, movement)
    return movement
  }

  private owns(ownerId: string, groupId: string): boolean {
    return ownerId === this.ownerId && groupId === this.groupId
  }

  private fill() {
    for (const { name, movements } of startingMovements) {
      const category = this.addCategory(name)
      for (const [movement] of movements) {
        // Each library gets its own copies with new ids, because an attachment is later looked up
        // by its id among the movements of all users.
        const attachments = attachmentsOf(movement).map((one) => ({ ...one, id: randomUUID() }))
        this.addMovement(category.id, movement, attachments)
      }
    }
  }
}

export const movementsIn = (state: State) => state.table<Movement>('movements')
const categoriesIn = (state: State) => state.table<MovementCategory>('movement_categories')
