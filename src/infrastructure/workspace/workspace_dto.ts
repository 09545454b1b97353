/*
 * Reads the service's JSON into the user's workspaces and into the tree of categories. The two
 * category readers call each other: a category reads its groups, and a group reads its categories,
 * so the tree can have any depth. Both are looked up only when a value is read, which is why one
 * can use the other before its declaration.
 */
import {
  anyText,
  dateTime,
  integer,
  isTrue,
  type JsonReader,
  list,
  mapOf,
  object,
  orNull,
  readable,
} from '@/core/json/json_reader'
import { type UserWorkspace, workspaceIdOf, workspaceRoleOf } from '@/domain/workspace/user_workspace'
import type { WorkspaceCategory } from '@/domain/workspace/workspace_category'

/** Reads texts by their language. Anything else counts as an empty object. */
export const translations: JsonReader<Record<string, string>> = (value, name) =>
  orNull(mapOf(anyText))(value, name) ?? {}

/**
 * The service names the category's fields `categoryName` and `categoryNameTranslations`; here they
 * become the workspace's own name. A missing role is read as 1.
 */
export const readMyWorkspace = object<UserWorkspace>((field) => {
  const categoryId = field('categoryId', anyText, '')
  const role = workspaceRoleOf(field('role', integer, 1))
  // Compared with exact spelling below. 'Trial' counts as active, and a missing or different
  // status gives a workspace that is neither active nor expired.
  const status = field('status', anyText, '')
  return {
    id: workspaceIdOf(categoryId, role),
    rootCategoryId: field('rootCategoryId', anyText, categoryId),
    groupId: field('groupId', anyText, null),
    groupName: field('groupName', anyText, null),
    groupNameTranslations: field('groupNameTranslations', translations, {}),
    rootCategoryName: field('rootCategoryName', anyText, null),
    rootCategoryNameTranslations: field('rootCategoryNameTranslations', translations, {}),
    categoryId,
    name: field('categoryName', anyText, ''),
    nameTranslations: field('categoryNameTranslations', translations, {}),
    latinName: field('latinName', anyText, ''),
    memberRoleTitleTranslations: field('memberRoleTitleTranslations', translations, {}),
    mentorRoleTitleTranslations: field('mentorRoleTitleTranslations', translations, {}),
    memberRoleTitle: field('memberRoleTitle', anyText, ''),
    mentorRoleTitle: field('mentorRoleTitle', anyText, ''),
    role,
    isActive: status === 'Active' || status === 'Trial',
    isExpired: status === 'Expired',
    periodEndUtc: field('periodEndUtc', orNull(dateTime), null),
  }
})

export const readCategory: JsonReader<WorkspaceCategory> = object((field) => {
  // Each group gives a list of categories, and `flat` joins them into one. Two groups with 3 and 2
  // sports become 5 children. If the groups contain no sports, `children` is read instead.
  const grouped = field('groups', readable(readGroup), []).flat()
  return {
    id: field('id', anyText, ''),
    name: field('name', anyText, ''),
    nameTranslations: field('nameTranslations', translations, {}),
    latinName: field('latinName', anyText, ''),
    description: field('description', anyText, ''),
    descriptionTranslations: field('descriptionTranslations', translations, {}),
    isSelectable: field('isSelectable', isTrue),
    groupId: field('groupId', anyText, null),
    groupName: field('groupName', anyText, null),
    groupNameTranslations: field('groupNameTranslations', translations, {}),
    children: grouped.length > 0 ? grouped : field('children', list(readCategory), []),
  }
})

/** Returns the sports of a group, each with the id and the names of the group. */
const readGroup: JsonReader<WorkspaceCategory[]> = object((field) => {
  const group = {
    groupId: field('id', anyText, null),
    groupName: field('name', anyText, null),
    groupNameTranslations: field('nameTranslations', translations, {}),
  }
  // The group is spread last, so its id and names replace those the category came with, even where
  // the group's are null. Only the categories directly in the group are changed, not their
  // children.
  return field('categories', readable(readCategory), []).map((category) => ({ ...category, ...group }))
})
