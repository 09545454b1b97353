import { type UserWorkspace, workspaceIdOf } from '@/domain/workspace/user_workspace'
import type { WorkspaceCategory } from '@/domain/workspace/workspace_category'

/** A running membership; tests name what matters to them. */
export function sampleWorkspace(given: Partial<UserWorkspace> = {}): UserWorkspace {
  const { categoryId = 'gym', role = 'member' } = given
  return {
    id: workspaceIdOf(categoryId, role),
    rootCategoryId: 'sports',
    groupId: null,
    groupName: null,
    groupNameTranslations: {},
    rootCategoryName: 'ورزش',
    rootCategoryNameTranslations: { en: 'Sports' },
    categoryId,
    name: 'بدنسازی',
    nameTranslations: { en: 'Bodybuilding' },
    latinName: null,
    memberRoleTitleTranslations: {},
    mentorRoleTitleTranslations: {},
    memberRoleTitle: 'ورزشکار',
    mentorRoleTitle: 'مربی',
    role,
    isActive: true,
    isExpired: null,
    periodEndUtc: new Date('2026-03-01T00:00:00Z'),
    ...given,
  }
}

/** A sport, or a heading when something stands below it. */
export function sampleCategory(id: string, given: Partial<WorkspaceCategory> = {}): WorkspaceCategory {
  return {
    id,
    name: id,
    nameTranslations: {},
    latinName: '',
    description: '',
    descriptionTranslations: {},
    isSelectable: !given.children,
    groupId: null,
    groupName: null,
    groupNameTranslations: {},
    children: [],
    ...given,
  }
}
