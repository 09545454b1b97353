import { expect, it } from 'vitest'
import type { RequestSettlement } from '@/application/sports_profile/settle_request_use_cases'
import { success } from '@/core/errors/result'
import type { WorkspaceRelationshipRequest } from '@/domain/sports_profile/relationship_request'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { RelationshipRequestsCubit, type RelationshipRequestsReport } from './relationship_requests_cubit'

const request = (id: string, day: number | null): WorkspaceRelationshipRequest => ({
  id,
  counterpartUserId: `coach of ${id}`,
  counterpartName: '',
  categoryId: 'c1',
  type: 'coaching',
  direction: 'incoming',
  requestedAt: day === null ? null : new Date(2025, 0, day),
  message: '',
})

it('lists the newest requests first, and leads athletes to the coach whose request they have answered', async () => {
  const settling = new HeldOperation<{ requestId: string }, RequestSettlement>()
  const pages = [
    [request('a', null), request('b', 1)],
    [request('b', 3), request('c', 2)],
  ]
  const cubit = new RelationshipRequestsCubit({
    workspace: { categoryId: 'c1', rootCategoryId: '', role: 'member' },
    profiles: {
      getRequests: async ({ direction }, page) =>
        success({
          items: direction === 'incoming' ? (pages[page - 1] ?? []) : [],
          next: page < pages.length ? page + 1 : null,
        }),
    },
    settle: settling.call,
  })
  const reports: RelationshipRequestsReport[] = []
  cubit.effects.subscribe((report) => reports.push(report))
  const shown = () => cubit.lists.incoming.state.items.map(({ id }) => id)

  await cubit.load()
  await cubit.lists.incoming.loadMore()
  expect(shown()).toEqual(['b', 'c', 'a'])

  void cubit.answer(request('b', 3), 'accepted')
  void cubit.answer(request('c', 2), 'rejected')
  expect(settling.calls.map(({ requestId }) => requestId)).toEqual(['b'])
  await settling.answer(success({ outcome: 'done' }))
  expect([shown(), reports]).toEqual([
    ['c', 'a'],
    [
      { type: 'success', messageKey: 'label.request_accepted' },
      { type: 'answered', request: request('b', 3) },
    ],
  ])
  // The service answers with an older list, which still contains the settled request.
  await cubit.load()
  expect(shown()).not.toContain('b')
})

/** Returns the holder for a coach whom 45 requests wait for, and a function that returns the ids of those still waiting. */
function openInbox() {
  let waiting = Array.from({ length: 45 }, (_, index) => request(`${index}`, 1))
  const cubit = new RelationshipRequestsCubit({
    workspace: { categoryId: 'c1', rootCategoryId: '', role: 'mentor' },
    profiles: {
      getRequests: async ({ direction }, page) => {
        const items = direction === 'incoming' ? waiting.slice((page - 1) * 20, page * 20) : []
        return success({ items, next: items.length === 20 ? page + 1 : null })
      },
    },
    settle: async ({ requestId }) => {
      waiting = waiting.filter(({ id }) => id !== requestId)
      return success({ outcome: 'done' })
    },
  })
  return { cubit, incoming: cubit.lists.incoming, waiting: () => waiting.map(({ id }) => id) }
}

it('shows every request to a coach who answers one after the other', async () => {
  const { cubit, incoming, waiting } = openInbox()
  await cubit.load()
  // Loads more, as the page does while little is left below.
  await incoming.loadMore()
  for (let next = incoming.state.items[0]; next; next = incoming.state.items[0]) {
    await cubit.answer(next, 'rejected')
    await incoming.loadMore()
    await expect.poll(() => incoming.state.loading).toBeNull()
  }
  expect(waiting()).toEqual([])
})

it('shows every request to a coach who answers one while the whole list is loading again', async () => {
  const { cubit, incoming, waiting } = openInbox()
  await cubit.load()
  while (incoming.state.hasMore) await incoming.loadMore()
  void cubit.load()
  await cubit.answer(request('0', 1), 'rejected')
  await expect.poll(() => incoming.state.loading).toBeNull()
  expect(incoming.state.items.map(({ id }) => id)).toEqual(waiting())
})
