import { AccountContext } from '@/core/context/account_context'
import type { Guard } from '@/core/errors/guard'
import { ValidationException } from '@/core/exceptions/server_exception'
import { calendarDay, localDay } from '@/core/json/calendar_day'
import { integer, type JsonReader, object, text } from '@/core/json/json_reader'
import type { AssignmentSubject, NewAssignment } from '@/domain/workout/assignments/new_assignment'
import { documentKeys, type WorkoutDocumentDao } from '../offline/workout_document_dao'

/** Requests for new assignments that the service has not answered. They outlive the form, and the application. */
export class UnsettledAssignments {
  constructor(
    private readonly documents: Pick<WorkoutDocumentDao, 'get' | 'save' | 'delete'>,
    private readonly guard: Pick<Guard, 'runBoundary'>,
  ) {}

  async find(subject: AssignmentSubject): Promise<NewAssignment | null> {
    const stored = await this.documents.get(AccountContext.currentId, keyOf(subject))
    return stored && readNewAssignment(stored)
  }

  /** Keeps the request while `send` is under way, and afterwards unless the answer tells what has become of it. */
  async send(assignment: NewAssignment, send: () => Promise<string>): Promise<string> {
    const accountId = AccountContext.currentId
    const key = keyOf(assignment)
    const settle = () =>
      this.guard.runBoundary(() => this.documents.delete(accountId, key), 'UnsettledAssignments.settle')
    const { startDate, endDate } = assignment
    await this.documents.save(accountId, key, {
      ...assignment,
      startDate: localDay(startDate),
      endDate: endDate && localDay(endDate),
    })
    try {
      const id = await send()
      await settle()
      return id
    } catch (error) {
      // Only this refusal is about the request itself: another one may follow an earlier try that has worked.
      if (error instanceof ValidationException) await settle()
      throw error
    }
  }
}

const keyOf = ({ categoryId, programId, athleteId }: AssignmentSubject) =>
  documentKeys.newAssignment(categoryId, programId, athleteId)

const readNewAssignment: JsonReader<NewAssignment> = object((field) => ({
  programId: field('programId', text),
  athleteId: field('athleteId', text),
  categoryId: field('categoryId', text),
  name: field('name', text),
  startDate: field('startDate', calendarDay),
  endDate: field('endDate', calendarDay, null),
  amount: field('amount', integer),
  idempotencyKey: field('idempotencyKey', text),
}))
