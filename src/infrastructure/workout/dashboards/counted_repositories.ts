import { AccountContext } from '@/core/context/account_context'
import type { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import type { CountedEntity } from '@/domain/workout/dashboards/dashboard_change'
import type { WorkoutOrderRepository } from '@/domain/workout/orders/workout_order'
import type { WorkoutProgram } from '@/domain/workout/programs/workout_program'
import type { WorkoutProgramRepository } from '@/domain/workout/programs/workout_program_repository'
import type { DashboardInvalidator } from './dashboard_invalidator'

// Wrappers around repositories, which tell dashboards when the service has accepted a change, or may have.

/** The operations have to be the object's own properties, because the methods of a class cannot be spread. */
type Operations<T> = { [Name in keyof T]: T[Name] }

export function countedPrograms(
  programs: Operations<WorkoutProgramRepository>,
  dashboards: DashboardInvalidator,
): WorkoutProgramRepository {
  return {
    ...programs,
    list: (filter, cursor) =>
      dashboards.remembering(programs.list(filter, cursor), ({ items }) => items.map(programEntity)),
    get: (programId) => dashboards.remembering(programs.get(programId), (read) => [programEntity(read)]),
    rename: (program, name) =>
      dashboards.remembering(programs.rename(program, name), (renamed) => [programEntity(renamed)]),
    create: (categoryId, content, draft) =>
      dashboards.run(
        'programCreated',
        { categoryId },
        () => programs.create(categoryId, content, draft),
        programEntity,
      ),
    clone: (program) =>
      dashboards.run(
        'programCreated',
        { entityId: program.id },
        () => programs.clone(program),
        programEntity,
      ),
    update: (program, content) =>
      dashboards.run(
        'programEdited',
        { entityId: program.id },
        () => programs.update(program, content),
        programEntity,
      ),
    activate: (entityId) =>
      dashboards.run('programChanged', { entityId }, () => programs.activate(entityId), programEntity),
    setArchived: (program, isArchived) =>
      dashboards.run(
        'programChanged',
        { entityId: program.id },
        () => programs.setArchived(program, isArchived),
        programEntity,
      ),
    delete: (entityId) => dashboards.run('programDeleted', { entityId }, () => programs.delete(entityId)),
  }
}

const programEntity = ({ id, categoryId, groupId, status, isArchived }: WorkoutProgram): CountedEntity => ({
  id,
  categoryId: categoryId || null,
  groupId,
  status: status === 'unknown' ? null : status,
  isArchived,
})

export function countedAssignments(
  assignments: Operations<WorkoutAssignmentRepository>,
  dashboards: DashboardInvalidator,
): WorkoutAssignmentRepository {
  return {
    ...assignments,
    list: (filter, cursor) =>
      dashboards.remembering(assignments.list(filter, cursor), ({ items }) =>
        items.map(({ id, athleteId, categoryId }) => ({ id, athleteId: athleteId || null, categoryId })),
      ),
    create: (assignment) => {
      const { categoryId, athleteId } = assignment
      const coachId = AccountContext.currentId
      return dashboards.run(
        'assignment',
        { categoryId },
        () => assignments.create(assignment),
        (id) => ({ id, categoryId, athleteId, coachId }),
      )
    },
    cancel: (entityId, reason) =>
      dashboards.run('assignment', { entityId }, () => assignments.cancel(entityId, reason)),
    setArchived: (entityId, isArchived) =>
      dashboards.run('assignment', { entityId }, () => assignments.setArchived(entityId, isArchived)),
  }
}

export function countedOrders(
  orders: Operations<WorkoutOrderRepository>,
  dashboards: DashboardInvalidator,
): WorkoutOrderRepository {
  return {
    ...orders,
    async list(filter, cursor) {
      const answer = await orders.list(filter, cursor)
      if (answer.ok) await dashboards.observeOrders(answer.value.items, filter)
      return answer
    },
    async createPaymentIntent(orderId) {
      const answer = await orders.createPaymentIntent(orderId)
      if (answer.ok) await dashboards.expectOutcome(orderId)
      return answer
    },
    cancel: (entityId) => dashboards.run('order', { entityId }, () => orders.cancel(entityId)),
  }
}
