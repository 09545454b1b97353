/*
 * Tests `MediaUploadCubit` against a fake target that sends nothing. `changes` reports progress by
 * hand, `sending` records each begin, resume and discard and holds it until the test answers, and
 * `store.found` is what `find` returns. Since an attempt looks for the upload again when it ends,
 * `store.found` has to be set before the answer is given.
 */
import { Subject } from 'rxjs'
import { expect, it, vi } from 'vitest'
import { NetworkFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { WorkoutMediaUpload } from '@/domain/workout/media/workout_media_upload'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { MediaUploadCubit } from './media_upload_cubit'

const picked = { file: new File(['a'], 'squat.mov'), fileType: 'video' } as const
const payload = { fileType: 'video', originalUniqueName: 'a.mp4', displayName: 'squat.mov', size: 7 }
const stored = (phase: WorkoutMediaUpload['phase']) =>
  ({ payload, source: 'picked-a.mp4', phase, thumbnail: null }) as WorkoutMediaUpload

function start(found: WorkoutMediaUpload | null = null) {
  const changes = new Subject<{ upload: WorkoutMediaUpload | null; progress: number | null }>()
  const sending = new HeldOperation<string, void>()
  const store = { found }
  const pause = vi.fn(async () => {})
  const upload = new MediaUploadCubit({
    accountId: '2b1c5d4e-0000-4000-8000-000000000001',
    changes,
    find: async () => store.found,
    begin: () => sending.call('begin'),
    resume: () => sending.call('resume'),
    discard: () => sending.call('discard'),
    pause,
    endsWithView: true,
  })
  const notices: string[] = []
  upload.effects.subscribe(({ messageKey }) => notices.push(messageKey))
  return { upload, changes, sending, store, pause, notices }
}

it('shows a file as soon as it was picked, and keeps it after a failure', async () => {
  const { upload, changes, sending, store, notices } = start()
  void upload.send(picked)
  // Ignored, because the first call has set a state before its first `await`.
  void upload.send(picked)
  // An attempt calls the target inside a `then`, so `begin` is reached only after this microtask.
  await Promise.resolve()
  expect(upload.state).toMatchObject({ name: 'squat.mov', phase: 'preparing' })
  changes.next({ upload: stored('uploading'), progress: 0.5 })
  expect(upload.state).toMatchObject({ phase: 'uploading', progress: 0.5, size: 7 })
  store.found = stored('failed')
  changes.next({ upload: store.found, progress: null })
  void upload.send(picked)
  // The first attempt has not quite ended yet.
  void upload.resume()
  // The call before has set the phase to 'preparing', which is not halted, so this one returns
  // early and 'resume' is recorded once.
  void upload.resume()
  expect(sending.calls).toEqual(['begin'])
  await sending.answer(failed(new NetworkFailure()))
  expect(sending.calls).toEqual(['begin', 'resume'])
  expect(notices).toEqual(['errors.network'])
  store.found = null
  changes.next({ upload: null, progress: null })
  await sending.answer(success())
  expect(upload.state).toBeNull()
})

it('does not let the answer to an earlier request replace a newer state', async () => {
  const { upload, changes, pause } = start(stored('paused'))
  const looking = upload.look()
  // Arrives while `find` is still pending with the paused upload, so that `look` is no longer the
  // wanted one when it gets its answer.
  changes.next({ upload: stored('attaching'), progress: null })
  await looking
  expect(upload.state?.phase).toBe('attaching')
  upload.close()
  // `start` sets `endsWithView`, which ties the pause to closing the cubit.
  expect(pause).toHaveBeenCalledOnce()
})
