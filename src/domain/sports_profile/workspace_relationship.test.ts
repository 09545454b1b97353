import { expect, it } from 'vitest'
import type { WorkspaceRoleType } from '@/domain/workspace/user_workspace'
import { experienceSince } from './sports_workspace_profile'
import {
  latestResolved,
  relationshipOf,
  SportsWorkspaceRelationshipPolicy,
  type WorkspaceRelationship,
} from './workspace_relationship'

const active = relationshipOf('active')
const rejected = (sendAllowed: boolean | null) => relationshipOf('rejected', { sendAllowed })
const cancelled = (sendAllowed: boolean | null) => relationshipOf('cancelled', { sendAllowed })
const none = relationshipOf('none')

type Roles = WorkspaceRoleType[]
const [member, mentor, both]: [Roles, Roles, Roles] = [['member'], ['mentor'], ['member', 'mentor']]

it.each<
  [viewer: Roles, target: Roles, coaching: WorkspaceRelationship, student: WorkspaceRelationship, can: string]
>([
  [member, mentor, none, none, 'request coaching'],
  [mentor, member, none, none, 'request student'],
  [member, member, none, none, 'none'],
  [[], both, none, none, 'none'],
  [both, both, none, none, 'none'],
  [both, mentor, none, none, 'request coaching'],
  // An open request or relationship comes first, whatever the roles are now.
  [member, mentor, none, active, 'active student'],
  [[], [], relationshipOf('incomingPending'), active, 'incomingPending coaching'],
  [member, mentor, rejected(true), none, 'request coaching'],
  [both, both, none, rejected(true), 'request student'],
  [mentor, mentor, rejected(true), none, 'none'],
  // If the service does not say, a new request is allowed after a cancelled one, but not after a rejected one.
  [member, mentor, rejected(null), none, 'none'],
  [member, mentor, cancelled(null), none, 'request coaching'],
  [member, mentor, cancelled(false), none, 'none'],
  [member, mentor, relationshipOf('unavailable', { sendAllowed: true }), none, 'none'],
])('decides for viewer %j, user %j, relationships %j, %j: %s', (viewer, target, coaching, student, can) => {
  const situation = {
    relationships: { coaching, student },
    viewerRoles: new Set(viewer),
    targetRoles: new Set(target),
  }
  const decide = (isSelf: boolean) => {
    const decision = SportsWorkspaceRelationshipPolicy.decide({ isSelf, ...situation })
    return decision.stage === 'none' ? 'none' : `${decision.stage} ${decision.type}`
  }
  expect([decide(false), decide(true)]).toEqual([can, 'none'])
})

it('finds the latest request that was rejected or cancelled', () => {
  const at = (status: 'rejected' | 'cancelled' | 'active', day: number) =>
    relationshipOf(status, { requestedAt: new Date(2025, 0, day) })
  expect(latestResolved({ coaching: at('rejected', 1), student: at('cancelled', 2) })?.status).toBe(
    'cancelled',
  )
  expect(latestResolved({ coaching: at('rejected', 2), student: at('cancelled', 2) })?.status).toBe(
    'rejected',
  )
  expect(latestResolved({ coaching: at('active', 3), student: none })).toBeNull()
})

it.each([
  [new Date(2024, 3, 30), { unit: 'label.months', n: 11 }],
  [new Date(2023, 2, 31), { unit: 'label.years', n: 2 }],
  [new Date(2024, 3 - 1, 31), { unit: 'label.years', n: 1 }],
  [new Date(2025, 2, 1), null],
])('tells the experience since %s in years or months', (start, experience) => {
  expect(experienceSince(start, new Date(2025, 2, 15))).toEqual(experience)
})
