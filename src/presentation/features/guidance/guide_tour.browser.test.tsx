import type { ReactNode } from 'react'
import { BehaviorSubject, NEVER } from 'rxjs'
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { success } from '@/core/errors/result'
import { guideNotBegun } from '@/domain/guidance/app_guide'
import { useLatest } from '@/platform/streams/use_latest'
import { guidePage, guideSilence, guideStep } from '@/presentation/shared/guide/guide_marks'
import { showView } from '@/presentation/shared/testing/show_view'
import { AppGuideCubit } from './app_guide_cubit'
import { GuideTourView } from './guide_tour_view'

/**
 * The total stays 3 even if the page lacks a control, because the bubble counts the steps of the
 * guide, not the controls found.
 */
const tip = (number: number) => page.getByText(`Tip ${number} of 3`)

/** Shows a page to a user who has not seen any guide yet. The test can change the page. */
function open(first: ReactNode) {
  const guides = new AppGuideCubit(
    { currentUserId: 'me', currentUserStream: NEVER },
    {
      load: { call: async () => success(guideNotBegun) },
      // Takes several frames, in which the tour looks at the page again.
      save: { call: () => new Promise((stored) => setTimeout(() => stored(success()), 100)) },
    },
  )
  // New content goes through this subject, so that the page changes while the same tour stays
  // mounted and keeps its progress.
  const content = new BehaviorSubject(first)
  function Home() {
    return (
      <>
        {useLatest(content, () => content.value)}
        <GuideTourView guides={guides} />
      </>
    )
  }
  return { navigator: showView(<Home />), show: (view: ReactNode) => content.next(view) }
}

const create = <button {...guideStep('chats.create')}>create</button>
const connection = <button {...guideStep('chats.connection')}>connected</button>

test('waits for a control that is not there yet, but skips one that the page does not have', async () => {
  const { show } = open(<main {...guidePage('chats')}>{connection}</main>)
  await expect.element(page.getByText('connected')).toBeVisible()
  // The missing control was not listed in `without`, so the tour has waited at the first step
  // instead of advancing, and can now show tip 1.
  show(
    <main {...guidePage('chats')}>
      {connection}
      {create}
    </main>,
  )
  await expect.element(tip(1)).toBeVisible()
  // Now the step is listed, so the tour advances by itself and the counter goes from 1 to 2.
  show(<main {...guidePage('chats', { without: ['chats.create'] })}>{connection}</main>)
  await expect.element(tip(2)).toBeVisible()
})

test('goes on after a tap on the explained control or on "Next", and scrolls to the next control', async () => {
  open(
    <main {...guidePage('chats')} style={{ height: 500, overflow: 'auto' }}>
      {create}
      {connection}
      <div style={{ height: 2000 }} />
      <button {...guideStep('chats.row')}>row</button>
    </main>,
  )
  await expect.element(tip(1)).toBeVisible()
  await page.getByText('connected').click()
  await page.getByText('create').click()
  await expect.element(tip(2)).toBeVisible()
  // The row lies beyond 2000 pixels of filler in a list 500 high, so tip 3 can appear only after
  // the tour has scrolled to it.
  await page.getByText('Next').click()
  await expect.element(tip(3)).toBeVisible()
  await page.getByText('Got it').click()
  await expect.element(tip(3)).not.toBeInTheDocument()
})

test('disappears while the user is busy or the control is hidden, and comes back afterwards', async () => {
  const draw = (isBusy = false, above: ReactNode = null) => (
    <main
      {...guidePage('chats')}
      {...guideSilence(isBusy)}
      data-testid="list"
      style={{ position: 'relative', height: 500, overflow: 'auto' }}
    >
      <div style={{ height: 1500 }}>
        {create}
        {above}
        <input aria-label="name" />
      </div>
    </main>
  )
  const { navigator, show } = open(draw())
  const list = () => page.getByTestId('list').element()
  // Lies over the button, so `elementFromPoint` meets this element instead of the control.
  const cover = <div style={{ position: 'absolute', inset: 0 }} />
  // Each second function has to undo the first, since all pairs share one tour and the next pair
  // starts from a visible tip 1. Scrolling by 300 moves the control out of the list's box, and
  // focus in the text field counts as typing.
  const busy: [begin: () => unknown, end: () => unknown][] = [
    [() => navigator.open(() => 'question', { kind: 'dialog' }), () => navigator.pop()],
    [() => navigator.open(() => 'another page'), () => navigator.pop()],
    [() => show(draw(true)), () => show(draw())],
    [() => show(draw(false, cover)), () => show(draw())],
    [() => list().scrollTo(0, 300), () => list().scrollTo(0, 0)],
    [() => page.getByRole('textbox').click(), () => (document.activeElement as HTMLElement).blur()],
  ]
  await expect.element(tip(1)).toBeVisible()
  for (const [begin, end] of busy) {
    await begin()
    await expect.element(tip(1)).not.toBeInTheDocument()
    await end()
    await expect.element(tip(1)).toBeVisible()
  }
})
