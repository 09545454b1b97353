import type { Translations } from './user_workspace'

/** A node in the tree of sports: a sport, or a heading for the sports below it. */
export interface WorkspaceCategory {
  id: string
  name: string
  nameTranslations: Translations
  latinName: string
  description: string
  descriptionTranslations: Translations
  /** Whether users can join the category itself. It may have children either way. */
  isSelectable: boolean
  /** Sports of one group share their price, programs and movements. */
  groupId: string | null
  groupName: string | null
  groupNameTranslations: Translations
  children: readonly WorkspaceCategory[]
}

/** Flattens a tree: returns all categories, each of them before its descendants. */
export function withDescendants(categories: readonly WorkspaceCategory[]): WorkspaceCategory[] {
  return categories.flatMap((category) => [category, ...withDescendants(category.children)])
}

export interface CatalogName {
  name: string
  /** Only for users who read Persian, and only if it differs from `name`; otherwise null. */
  english: string | null
}

export const disciplineName = (category: WorkspaceCategory, language: string): CatalogName =>
  catalogName(category.nameTranslations, category.name, language)

export const groupName = (category: WorkspaceCategory, language: string): CatalogName =>
  catalogName(category.groupNameTranslations, category.groupName ?? '', language)

function catalogName(translations: Translations, given: string, language: string): CatalogName {
  const candidates = [translations[language], given, translations.en, translations.fa]
  const name = candidates.map((candidate) => candidate?.trim()).find(Boolean) ?? ''
  const english = translations.en?.trim() ?? ''
  const isNews = language === 'fa' && english !== '' && english.toLowerCase() !== name.toLowerCase()
  return { name, english: isNews ? english : null }
}

/** Both names on one line. The English one, brackets included, is marked as left-to-right text within the Persian. */
export const catalogLabel = ({ name, english }: CatalogName): string =>
  english === null ? name : `${name} \u2066(${english})\u2069`
