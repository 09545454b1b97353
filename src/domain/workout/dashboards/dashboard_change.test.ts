/*
 * Tests two functions that need no screen or storage. A table gives dashboardsAfter changes of
 * programs, assignments and orders, and names the dashboards that become outdated. The second test
 * hands observeOrder its own earlier results, to show that a change is reported once and not
 * again.
 */
import { expect, it } from 'vitest'
import { type CountedEntity, type DashboardMutation, dashboardsAfter, observeOrder } from './dashboard_change'

const accountId = 'me'
const active = { id: 'p', categoryId: 'c1', status: 'Active', isArchived: false }
const archived = { ...active, isArchived: true }
const inGroup = { ...active, groupId: 'g1' }

interface Case {
  mutation: DashboardMutation
  before?: CountedEntity
  after?: CountedEntity
  categoryId?: string
  /** The dashboards that are expected to be outdated, each as "roles in category". */
  told: string[]
}

// Missing facts widen the result: deleting a program of unknown state still counts as a change,
// and without a sport it concerns all of them. The edit from Active to ACTIVE tells nobody,
// because case is ignored.
it.each<Case>([
  { mutation: 'programCreated', after: active, categoryId: 'c1', told: ['mentor in c1'] },
  { mutation: 'programCreated', after: { ...active, status: 'Draft' }, told: [] },
  { mutation: 'programCreated', after: inGroup, told: ['mentor in c1', 'mentor in c2'] },
  { mutation: 'programCreated', after: { ...inGroup, groupId: 'g2' }, told: ['mentor in all'] },
  { mutation: 'programDeleted', told: ['mentor in all'] },
  { mutation: 'programDeleted', before: archived, told: [] },
  { mutation: 'programEdited', before: active, after: { ...active, status: 'ACTIVE' }, told: [] },
  { mutation: 'programEdited', after: active, told: ['mentor in c1'] },
  { mutation: 'programChanged', before: active, after: archived, told: ['mentor in c1'] },
  { mutation: 'assignment', categoryId: 'c1', told: ['member,mentor in c1'] },
  {
    mutation: 'assignment',
    before: { id: 'a', categoryId: 'c1', coachId: 'she', athleteId: 'me' },
    told: ['member in c1'],
  },
  { mutation: 'assignment', after: { id: 'a', coachId: 'me', athleteId: 'he' }, told: ['mentor in all'] },
  { mutation: 'order', before: { id: 'o', categoryId: 'c1' }, told: ['member,mentor in c1'] },
])('$mutation from $before to $after changes the numbers of $told', ({ mutation, told, ...change }) => {
  const { before = null, after = null, categoryId } = change
  // Group g1 has two sports, which gives one change for each; g2 has none here, so the result
  // falls back to all sports.
  const changes = dashboardsAfter(mutation, { accountId, before, after, categoryId }, (groupId) =>
    groupId === 'g1' ? ['c1', 'c2'] : [],
  )
  // The template string joins the roles with a comma, member before mentor.
  expect(changes.map((one) => `${one.roles} in ${one.categoryId ?? 'all'}`)).toEqual(told)
})

it('reports once that an order has changed or that its payment has ended', () => {
  const order = (status: string, lastPaymentOutcome: string | null = null) => ({
    ...{ id: 'o', status, lastPaymentOutcome, assignmentStatus: null },
  })
  const first = observeOrder(order('PendingPayment'), undefined)
  expect(first.hasMoved).toBe(false)
  expect(observeOrder(order('PendingPayment'), first.seen).hasMoved).toBe(false)
  // The status is the same, but the projection goes from PendingPayment/null/null to
  // PendingPayment/Failed/null.
  expect(observeOrder(order('PendingPayment', 'Failed'), first.seen).hasMoved).toBe(true)

  // There is no orderProjection to compare with, so a change can be reported below only because
  // the awaited payment has ended.
  const paying = { id: 'o', awaitingOrderOutcome: true }
  const waiting = observeOrder(order('PendingPayment'), paying)
  expect(waiting).toMatchObject({ hasMoved: false, seen: { awaitingOrderOutcome: true } })
  const paid = observeOrder(order('Succeeded'), paying)
  expect(paid.hasMoved).toBe(true)
  // The settled payment has cleared the flag in paid.seen, and the projection is unchanged.
  expect(observeOrder(order('Succeeded'), paid.seen).hasMoved).toBe(false)
})
