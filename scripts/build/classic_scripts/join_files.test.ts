import { expect, it } from 'vitest'
import { joinFiles } from './join_files'

it.each([
  {
    does: 'joins small files that are mostly needed together, but no large one that some page does not need',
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
    does: 'moves what every page needs into the file that all of them load',
    files: ['Application 500000', 'Chat 9000 Application icon', 'Profile 9000 Application icon', 'icon 400'],
    joined: ['icon in Application'],
  },
  {
    does: 'never lets a page load another one, not even through a third file',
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
    does: 'leaves no files that import each other',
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
