import { expect, it, vi } from 'vitest'
import { page } from 'vitest/browser'
import { success } from '@/core/errors/result'
import { newSession } from '@/domain/workout/programs/new_parts'
import type { WorkoutStartPreview } from '@/domain/workout/runs/workout_run'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import { AssignmentCubit } from './assignment_cubit'
import { useSessionOpening } from './use_session_opening'

const session = newSession({ name: 'Legs', dayOfWeek: null })

function Start({ cubit }: { cubit: AssignmentCubit }) {
  const open = useSessionOpening(cubit, 'me')
  return (
    <button type="button" onClick={() => open(session)}>
      Start
    </button>
  )
}

it('neither asks about a session nor prepares it once the athlete has opened another page', async () => {
  const preview = new HeldOperation<string, WorkoutStartPreview>()
  const create = vi.fn(async () => success('run'))
  const cubit = new AssignmentCubit({
    assignmentId: 'a1',
    assignments: { get: () => new Promise(() => {}) },
    orders: { list: () => new Promise(() => {}) },
    runs: {
      listRecent: async () => success([]),
      open: async () => success(null),
      preview: (_, sessionId) => preview.call(sessionId),
      create,
    },
  })
  const navigator = showView(
    <ServicesContext value={sampleServices}>
      <Start cubit={cubit} />
    </ServicesContext>,
  )
  await page.getByText('Start').click()
  void navigator.push(() => <p>Another page</p>)
  const { id: sessionId } = session
  const found = { id: 'run', assignmentId: 'a1', sessionId, executionOrdinal: 1, suggestedDate: null }
  await preview.answer(success({ ...found, warnings: ['different_day'] }))
  expect(navigator.openRoutes).toHaveLength(1)
  expect(create).not.toHaveBeenCalled()
})
