import { expect, it } from 'vitest'
import { joinFiles } from './join_files'

it.each([
  {
    does: 'joins small files that mostly go together, and keeps apart what one page would read in vain',
    files: [
      'Chat 9000 icon list',
      'Profile 9000 icon list video',
      'Editor 9000 icon video',
      'icon 400',
      'list 900',
      'video 300000',
    ],
    joined: ['icon in list'],
  },
  {
    does: 'puts what every page needs into the file that all of them have',
    files: ['Application 500000', 'Chat 9000 Application icon', 'Profile 9000 Application icon', 'icon 400'],
    joined: ['icon in Application'],
  },
  {
    does: 'lets no page load another one, not even by way of a third file',
    files: [
      'Chat 9000 icon',
      'Profile 9000 icon row',
      'Help 9000 row',
      'Editor 9000 icon',
      'icon 400',
      'row 400 Chat',
    ],
    joined: ['row in Chat'],
  },
  {
    does: 'leaves no files that need each other',
    files: ['Chat 9000 list', 'Profile 9000 list', 'list 900 icon rows', 'rows 300000 icon', 'icon 400'],
    joined: ['list in rows', 'icon in rows'],
  },
])('$does', ({ files, joined }) => {
  const built = files.map((file) => {
    const [name = '', size, ...imports] = file.split(' ')
    return { name, size: Number(size), imports, uses: /^[A-Z]/.test(name) ? 1 : 0 }
  })
  const others = [...joinFiles(built)].filter(([name, leader]) => name !== leader)
  expect(others.map(([name, leader]) => `${name} in ${leader}`).toSorted()).toEqual(joined.toSorted())
})
