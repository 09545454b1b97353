import { expect, it } from 'vitest'
import { AccountTurns } from '@/application/socket/account_turns'
import { AccountContext } from '@/core/context/account_context'
import type { JsonRecord } from '@/core/json/json_reader'
import { messageId } from '@/domain/test/sample_ids'
import { ChangeReplay } from './change_replay'
import type { ToldChanges } from './models/told_changes'

function replaying(answer: (page: number) => JsonRecord) {
  const asked: unknown[] = []
  const applied: ToldChanges[] = []
  const questions = {
    ask: async ({ payload }: { payload: JsonRecord }) => {
      asked.push([payload.afterEventId, payload.continuation])
      return answer(asked.length)
    },
  }
  const changes = { call: async (told: ToldChanges) => void applied.push(told) }
  const mutations = { cursor: async () => messageId(1) }
  const replay = new ChangeReplay(mutations, changes, questions, new AccountTurns())
  const run = () => AccountContext.run('me', () => replay.run(() => true, 'peer'))
  return { asked, applied, run }
}

it('fetches changes page by page, from the last known one', async () => {
  const { asked, applied, run } = replaying((page) => ({
    peerUserId: 'peer',
    events: [{ action: 'delete', messageId: messageId(page) }],
    hasMore: page < 3,
    nextEventId: messageId(page + 1),
  }))
  await run()
  expect(asked).toEqual([undefined, 2, 3].map((n) => [messageId(1), n && messageId(n)]))
  expect(applied).toHaveLength(3)
})

it.each([
  ['no progress', () => messageId(2), 2],
  ['page budget', (page: number) => messageId(page + 1), 20],
])('stops if the pages do not come to an end: %s', async (error, nextEventId, pages) => {
  const { asked, run } = replaying((page) => ({
    peerUserId: 'peer',
    hasMore: true,
    nextEventId: nextEventId(page),
  }))
  await expect(run()).rejects.toThrow(error)
  expect(asked).toHaveLength(pages)
})
