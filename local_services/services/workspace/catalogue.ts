/*
 * Builds a tree of all sports once, when the module is loaded, and serves it to signed-in users,
 * wrapped in `items` on one route and as a bare array on the other.
 */
import type { Service } from '../../frame/service.ts'
import { allSports, type Sport, sports } from '../../people/sports.ts'

/**
 * One entry for each group id, in the order in which the sports first mention them; the `group-1`,
 * `group-2` keys follow this order.
 */
const groups = [...new Map(sports.map(({ group }) => [group.id, group])).values()]

const describe = ({ id, name }: Pick<Sport, 'id' | 'name'>) => ({
  id,
  name: name.fa,
  nameTranslations: name,
  latinName: name.en,
  description: null,
  descriptionTranslations: {},
})

const tree = [
  {
    ...describe(allSports),
    latinName: 'sport',
    isSelectable: false,
    groups: groups.map((group, index) => ({
      id: group.id,
      key: `group-${index + 1}`,
      name: group.name.fa,
      nameTranslations: group.name,
      categories: sports
        .filter((sport) => sport.group.id === group.id)
        .map((sport) => ({ ...describe(sport), isSelectable: true, parentId: allSports.id })),
    })),
    children: [],
  },
]

/** The sports that users can join, and those in which they can look for people. Here, both lists are the same. */
export const catalogue: Service = {
  path: '/workspace/api',
  start(http, { signedIn }) {
    http.get('/WorkspaceCategories/Catalog', signedIn, (c) => c.json({ items: tree }))
    http.get('/WorkspaceCategories/Directory', signedIn, (c) => c.json(tree))
  },
}
