/*
 * Turns workspaces and the state of their read cache into plain JSON and back. Reading is lenient:
 * missing fields get defaults, and a state written under another schema version is kept but marked
 * for renewal.
 */
import {
  anyInteger,
  boolean,
  dateTime,
  integer,
  list,
  mapOf,
  object,
  orNull,
  text,
} from '@/core/json/json_reader'
import {
  type UserWorkspace,
  workspaceIdOf,
  workspaceRoleOf,
  workspaceRoleValues,
} from '@/domain/workspace/user_workspace'
import type { WorkspaceReadCache } from '@/domain/workspace/workspace_read_cache'

export function cachedWorkspaceToJson(workspace: UserWorkspace): Record<string, unknown> {
  // The role is stored as its mapped value, which `readCachedWorkspace` turns back with
  // `workspaceRoleOf`.
  return { ...workspace, role: workspaceRoleValues[workspace.role] }
}

/**
 * The category is read first, because it forms the id together with the role and also stands in
 * for a missing root category. A workspace counts as active unless `isActive` is exactly false.
 */
export const readCachedWorkspace = object<UserWorkspace>((field, json) => {
  const categoryId = field('categoryId', text, '')
  const role = workspaceRoleOf(field('role', orNull(anyInteger), null))
  return {
    // Not read from the cache, because a stored id may have an older format.
    id: workspaceIdOf(categoryId, role),
    rootCategoryId: field('rootCategoryId', text, categoryId),
    groupId: field('groupId', text, null),
    groupName: field('groupName', text, null),
    groupNameTranslations: field('groupNameTranslations', mapOf(text), {}),
    rootCategoryName: field('rootCategoryName', text, null),
    rootCategoryNameTranslations: field('rootCategoryNameTranslations', mapOf(text), {}),
    categoryId,
    name: field('name', text, ''),
    nameTranslations: field('nameTranslations', mapOf(text), {}),
    latinName: field('latinName', text, null),
    memberRoleTitleTranslations: field('memberRoleTitleTranslations', mapOf(text), {}),
    mentorRoleTitleTranslations: field('mentorRoleTitleTranslations', mapOf(text), {}),
    memberRoleTitle: field('memberRoleTitle', text, ''),
    mentorRoleTitle: field('mentorRoleTitle', text, ''),
    role,
    isActive: json.isActive !== false,
    isExpired: field('isExpired', orNull(boolean), null),
    periodEndUtc: field('periodEndUtc', orNull(dateTime), null),
  }
})

/**
 * Compared strictly on reading, so a state without a version is not current either.
 */
const schemaVersion = 2

export function readCacheToJson(cache: WorkspaceReadCache): Record<string, unknown> {
  return { schemaVersion, ...cache }
}

/**
 * When in doubt, the state is dirty: a stored `dirty: false` counts only under the current
 * version. With version 1 it is read as true, and the time of the last attempt is dropped. A
 * negative count becomes null, while 0 stays, and null ids are left out of the list.
 */
export const readReadCache = object<WorkspaceReadCache>((field, json) => {
  const isCurrent = json.schemaVersion === schemaVersion
  const count = field('count', orNull(integer), null)
  return {
    fetchedAtUtc: field('fetchedAtUtc', orNull(dateTime), null),
    attemptedAtUtc: isCurrent ? field('attemptedAtUtc', orNull(dateTime), null) : null,
    dirty: !isCurrent || json.dirty !== false,
    count: count !== null && count >= 0 ? count : null,
    notificationIds: field('notificationIds', list(orNull(text)), []).flatMap((id) => id ?? []),
  }
})
