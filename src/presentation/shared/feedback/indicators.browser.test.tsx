/*
 * Tests the count-down timer and the connection indicator in a browser. The first test moves the
 * clock by hand and watches the text follow. The second reports states for two accounts to one
 * shared gate and switches the view between them, with retries that end only when the test says
 * so.
 */
import { useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import type { GateStateType } from '@/application/socket/event_gate'
import { EventGateServiceImpl } from '@/application/socket/event_gate_service_impl'
import { AccountContext } from '@/core/context/account_context'
import { ServicesContext } from '@/platform/service_locator/use_service'
import { sampleServices } from '@/presentation/shared/testing/sample_services'
import { showView } from '@/presentation/shared/testing/show_view'
import { CountDownTimer } from './count_down_timer'
import { GateStateIndicator } from './gate_state_indicator'

test('shows the time that is left, and reports the end of a count-down once', async () => {
  const start = Date.now()
  // Without fake timers, this changes only what `Date` returns. Timeouts and intervals still run
  // in real time, so the view updates by itself while the expectations wait.
  vi.setSystemTime(start)
  onTestFinished(() => void vi.useRealTimers())
  const finished = vi.fn()
  showView(
    <ServicesContext value={sampleServices}>
      <CountDownTimer endsAt={new Date(start + 61_000)} onFinished={finished} />
    </ServicesContext>,
  )
  const timer = page.getByRole('timer')
  await expect.element(timer).toHaveTextContent('01:01')
  vi.setSystemTime(start + 60_000)
  await expect.element(timer).toHaveTextContent('00:01')
  expect(finished).not.toHaveBeenCalled()
  vi.setSystemTime(start + 61_000)
  await expect.element(timer).toHaveTextContent('00:00')
  // Real time, a little over a second: a timer that went on ticking each second would report the
  // end again within it.
  await new Promise((resolve) => setTimeout(resolve, 1100))
  expect(finished).toHaveBeenCalledOnce()
})

const gate = new EventGateServiceImpl()
/**
 * `updateState` takes no user id, so the context decides whose state is set.
 */
const report = (userId: string, state: GateStateType) =>
  AccountContext.run(userId, () => gate.updateState(state))

function Accounts({ onRetry }: { onRetry: (userId: string) => Promise<void> }) {
  const [userId, setUserId] = useState('sara')
  return (
    <>
      <GateStateIndicator gate={gate} userId={userId} openLabel="Chats" onRetry={onRetry} />
      <button type="button" onClick={() => setUserId('reza')}>
        switch
      </button>
    </>
  )
}

test('shows the connection of the given account, and keeps the retries of two accounts apart', async () => {
  report('sara', 'retryExhausted')
  report('reza', 'retryExhausted')
  // Holds the `resolve` of each retry in the order of the calls: `ends[0]` is Sara's, `ends[1]` is
  // Reza's.
  const ends: (() => void)[] = []
  const retry = vi.fn((_: string) => new Promise<void>((resolve) => ends.push(resolve)))
  showView(<Accounts onRetry={retry} />)
  const button = page.getByRole('button', { name: 'Try again' })
  await button.click()
  await expect.element(button).toBeDisabled()
  await page.getByRole('button', { name: 'switch' }).click()
  await expect.element(button).toBeEnabled()
  await button.click()
  expect(retry.mock.calls).toEqual([['sara'], ['reza']])
  // Sara's retry ends while Reza's is shown and still running, so the button has to stay disabled.
  ends[0]?.()
  await expect.element(button).toBeDisabled()
  ends[1]?.()
  await expect.element(button).toBeEnabled()

  // The two states differ, so "Chats" can only come from Reza's.
  report('sara', 'closed')
  report('reza', 'open')
  await expect.element(page.getByRole('status')).toHaveTextContent('Chats')
  await expect.element(button).not.toBeInTheDocument()
})
