import { describe, expect, it } from 'vitest'
import { openMemoryAppDatabase } from './memory_app_database'
import type { NewPrivateMessage } from './tables/private_messages'

const account = 'a'.repeat(36)
const peer = 'b'.repeat(36)

const message = (values: Partial<NewPrivateMessage> = {}): NewPrivateMessage => ({
  user_account_id: account,
  sender_id: peer,
  receiver_id: account,
  type: 0,
  value: '{}',
  sent_at: 1,
  status: 1,
  ...values,
})

const run = (sessionId: string, state: object, assignmentId = 'assignment') => ({
  account_id: account,
  session_id: sessionId,
  assignment_id: assignmentId,
  state: JSON.stringify({ assignedWorkoutSessionId: 'session', ...state }),
})

describe('the schema', () => {
  it('fills in the columns that a new row omits', async () => {
    const database = openMemoryAppDatabase()
    expect(await database.insert('private_messages', message())).toMatchObject({
      id: 1,
      revision: 0,
      message_id: null,
      server_order_key: null,
    })
    const chat = {
      user_account_id: account,
      peer_id: peer,
      type: 0,
      last_message: '',
      last_message_status: 1,
      name: 'Sara',
      last_message_time_millis: 1,
    }
    expect(await database.insert('chats', chat)).toMatchObject({
      has_pending_delivery: 0,
      projection_version: 0,
      unread_message_count: 0,
      type_local_id: null,
    })
    expect(await database.insert('workout_runs', run('run', {}))).toMatchObject({ sync_status: 'local' })
    const receipt = { account_id: account, peer_id: peer, message_id: 'm' }
    expect(await database.insert('chat_delivery_outbox', receipt)).toEqual({ ...receipt, range_start: '\0' })
  })

  it('allows a server message only once per account, but any number of messages without a server id', async () => {
    const database = openMemoryAppDatabase()
    const insert = (values: Partial<NewPrivateMessage>) =>
      database.insert('private_messages', message(values))
    await insert({ message_id: null })
    await insert({ message_id: null })
    await insert({ message_id: 'm' })
    await insert({ message_id: 'm', user_account_id: peer })
    await expect(insert({ message_id: 'm' })).rejects.toMatchObject({ reason: 'constraint' })
  })

  it('deletes the exclusion of a message from the unread count together with the message', async () => {
    const database = openMemoryAppDatabase()
    for (let n = 0; n < 2; n++) await database.insert('private_messages', message())
    await database.run('INSERT INTO ordinary_history_unread_exclusion(local_id) VALUES(1), (2)')
    await database.run('DELETE FROM private_messages WHERE id = 1')
    expect(await database.all('SELECT * FROM ordinary_history_unread_exclusion')).toEqual([{ local_id: 2 }])
  })

  it('allows one unfinished run of an assigned session, and refuses two runs of it with the same ordinal', async () => {
    const database = openMemoryAppDatabase()
    const insert = (row: ReturnType<typeof run>) => database.insert('workout_runs', row)
    await insert(run('1', { status: 'Completed', executionOrdinal: 1 }))
    await insert(run('2', { status: 'InProgress', executionOrdinal: 2 }))
    await insert(run('3', { status: 'Planned', executionOrdinal: 2 }, 'other'))
    await insert(run('4', { status: 'Incomplete' }))
    await insert(run('5', { status: 'Completed' }))
    for (const refused of [
      run('6', { status: 'Planned', executionOrdinal: 3 }),
      run('7', { status: 'Completed', executionOrdinal: 1 }),
    ]) {
      await expect(insert(refused)).rejects.toMatchObject({ reason: 'constraint' })
    }
  })

  it('refuses ids of users that are not 36 characters long', async () => {
    const database = openMemoryAppDatabase()
    const wrong = message({ sender_id: 'x'.repeat(35), receiver_id: 'x'.repeat(37), message_id: '' })
    await expect(database.insert('private_messages', wrong)).rejects.toMatchObject({
      reason: 'invalid_data',
      message: expect.stringMatching(/sender_id.*receiver_id/),
    })
  })
})
