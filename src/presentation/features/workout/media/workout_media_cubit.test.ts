/*
 * Tests `WorkoutMediaCubit` against a fake keeper, without files or network. `inspecting` and
 * `downloading` record the file of each call and hold it until the test answers, the oldest call
 * first, so the cubit can be checked between two steps. `changes` plays the keeper's news about
 * downloads, and `here` lists the local paths in the order in which the files entered the state.
 */
import { Subject } from 'rxjs'
import { expect, it } from 'vitest'
import type { WorkoutMediaChange, WorkoutMediaState } from '@/application/workout/media/workout_media_service'
import { NetworkFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, success } from '@/core/errors/result'
import type { WorkoutMediaAttachment } from '@/domain/workout/programs/program_tree'
import { HeldOperation } from '@/presentation/shared/testing/held_operation'
import { WorkoutMediaCubit } from './workout_media_cubit'

const [squat, press, row] = ['squat', 'press', 'row'].map(
  (fileId) => ({ id: fileId, fileId, fileType: 'image' }) as WorkoutMediaAttachment,
) as [WorkoutMediaAttachment, WorkoutMediaAttachment, WorkoutMediaAttachment]

/**
 * The path of a file on this device is simply its id, so that the results of `here` read as file
 * names. Null stands for a file that is not here.
 */
const stateOf = (attachment: WorkoutMediaAttachment, isHere: boolean) =>
  success({ attachment, localPath: isHere ? attachment.fileId : null } as unknown as WorkoutMediaState)

/** `ready`: the files that are already on this device. */
function start(ready: readonly WorkoutMediaAttachment[] = []) {
  const changes = new Subject<WorkoutMediaChange>()
  const inspecting = new HeldOperation<string, WorkoutMediaState>()
  const downloading = new HeldOperation<string, void>()
  const media = new WorkoutMediaCubit('ada', {
    changes,
    findHere: async (_, one) => (ready.includes(one) ? stateOf(one, true) : success(null)),
    inspect: (_, { fileId }) => inspecting.call(fileId),
    download: (_, { fileId }) => downloading.call(fileId),
    cancel: async () => {},
  })
  const here = () => [...media.state.files.values()].map(({ localPath }) => localPath)
  return { media, changes, inspecting, downloading, here }
}

it('inspects two files at a time, and inspects a file again when it has changed', async () => {
  const { media, changes, inspecting, here } = start()
  void media.show([squat, press, row])
  expect(inspecting.calls).toEqual(['squat', 'press'])
  // The download ends while the file is being inspected, so the first answer is outdated.
  changes.next({ fileId: 'squat', progress: null })
  await inspecting.answer(stateOf(squat, false))
  // The outdated answer is dropped rather than shown, so the map is still empty.
  expect(media.state.files.size).toBe(0)
  await inspecting.answer(stateOf(press, false))
  // 'squat' is inspected again before 'row', which has been waiting for a free place.
  expect(inspecting.calls).toEqual(['squat', 'press', 'squat', 'row'])
  await inspecting.answer(stateOf(squat, true))
  // 'press' comes first because its answer was the first to count. 'row' has no entry while its
  // inspection is unanswered.
  expect(here()).toEqual([null, 'squat'])

  // A number as progress means that a download is running, while null, as above, means that it has
  // ended.
  changes.next({ fileId: 'press', progress: 0.4 })
  expect(media.state.files.get('press')).toMatchObject({ downloading: true, progress: 0.4 })
})

it('downloads all files until one fails, and begins again with the first one on a retry', async () => {
  const { media, inspecting, downloading } = start()
  void media.show([squat, press])
  for (const one of [squat, press]) await inspecting.answer(stateOf(one, false))
  void media.downloadAll()
  // Adds no downloads while the first run is going on, as the calls at the end show.
  void media.downloadAll()
  await downloading.answer(success())
  await inspecting.answer(stateOf(squat, true))
  await downloading.answer(failed(new NetworkFailure()))
  await inspecting.answer(stateOf(press, false))
  expect(media.state.failure).toBeInstanceOf(NetworkFailure)
  void media.retry()
  // Checked before the new download is answered: the old failure goes away when the retry starts,
  // not when it succeeds.
  expect(media.state.failure).toBeNull()
  expect(downloading.calls).toEqual(['squat', 'press', 'squat'])
})

it('downloads a visible file once another download has ended, unless another file is visible by then', async () => {
  const { media, changes, inspecting, downloading } = start()
  void media.show([squat, press])
  for (const one of [squat, press]) await inspecting.answer(stateOf(one, false))
  for (const [index, one] of [squat, press].entries()) {
    void media.ensure(one)
    await downloading.answer(failed(new ValidationFailure('workout.media.concurrent_limit')))
    await inspecting.answer(stateOf(one, false))
    // One call for each `ensure`: after the limit has refused a download, the cubit does not try
    // again on its own.
    expect(downloading.calls).toHaveLength(index + 1)
  }
  // The end of a download that is not among the shown files still frees a place. Only 'press', the
  // last file passed to `ensure`, is tried again; 'squat' has been replaced by it.
  changes.next({ fileId: 'another', progress: null })
  expect(downloading.calls).toEqual(['squat', 'press', 'press'])
})

it('shows files that are on this device at once, without waiting for the others', async () => {
  const { media, inspecting, here } = start([row])
  void media.show([squat, press, row])
  // 'row' comes from `findHere`, although both places for inspections are still taken by the other
  // two files.
  await expect.poll(here).toEqual(['row'])
  expect(inspecting.calls).toEqual(['squat', 'press'])
})
