import type { Translations } from './user_workspace'

/** A sport, or a heading under which others stand. */
export interface WorkspaceCategory {
  id: string
  name: string
  nameTranslations: Translations
  latinName: string
  description: string
  descriptionTranslations: Translations
  /** Whether one can join it; it may have children all the same. */
  isSelectable: boolean
  /** Sports of one group share their price, programs and movements. */
  groupId: string | null
  groupName: string | null
  groupNameTranslations: Translations
  children: readonly WorkspaceCategory[]
}

/** A category with everything below it, each before what stands under it. */
export function withDescendants(categories: readonly WorkspaceCategory[]): WorkspaceCategory[] {
  return categories.flatMap((category) => [category, ...withDescendants(category.children)])
}

export interface CatalogName {
  name: string
  /** For readers of Persian, where it says something else. */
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

/** Both names on one line. The English one keeps its direction, brackets included, within Persian text. */
export const catalogLabel = ({ name, english }: CatalogName): string =>
  english === null ? name : `${name} \u2066(${english})\u2069`
