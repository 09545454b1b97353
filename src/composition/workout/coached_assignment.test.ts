import { afterEach, expect, it, vi } from 'vitest'
import { trainingPhone } from '@/composition/test/training_phone'
import { forAccount } from '@/core/context/account_context'
import { WorkoutAssignmentRepository } from '@/domain/workout/assignments/workout_assignment_repository'
import { CoachedAssignmentCubit } from '@/presentation/features/workout/coaching/coached_assignment_cubit'
import { coach } from '../../../local_services/people/first_people'
import { startLocalServices } from '../../../local_services/start_local_services'

afterEach(() => void vi.unstubAllGlobals())

it('is seen to be cancelled although the answer to that was lost', async () => {
  const running = await startLocalServices({ print: () => {} })
  vi.stubGlobal('location', { origin: running.origin })
  const { services } = await trainingPhone(running, coach)
  const { id: assignmentId } = running.services.training.grow({ rows: 1 })
  const assignments = forAccount(coach.id, services.get(WorkoutAssignmentRepository))
  const cubit = new CoachedAssignmentCubit({ assignmentId, assignments })
  await cubit.load()
  expect(cubit.state.assignment?.status).toBe('active')
  running.services.faults.order({ method: 'POST', path: '*/cancel', answer: 'lost' })
  await cubit.cancel('moved away')
  expect(cubit.state).toMatchObject({ isCancelling: false, assignment: { status: 'cancelled' } })
  await running.close()
})
