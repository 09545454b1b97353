import { defineJob, type JobContext } from '../job'

export class RefusedError extends Error {
  override readonly name = 'RefusedError'

  constructor(readonly code: number) {
    super(`refused ${code}`)
  }
}

const done: string[] = []

export const appendJob = defineJob('append', async ({ text, ms }: { text: string; ms: number }) => {
  await new Promise((resolve) => setTimeout(resolve, ms))
  done.push(text)
  return done.join('')
})

export const refuseJob = defineJob(
  'refuse',
  (code: number) => {
    throw new RefusedError(code)
  },
  { RefusedError },
)

export const functionJob = defineJob('function', (_: null) => () => {})

export const fillJob = defineJob('fill', (size: number, context: JobContext<number>) => {
  const bytes = new Uint8Array(size).fill(7)
  context.report(0.5)
  context.transfer(bytes.buffer)
  return bytes
})

/** Throws an error outside of the job, as a bug in a timer would. */
export const dieJob = defineJob('die', (_: null) => {
  setTimeout(() => {
    throw new Error('out of order')
  })
  return new Promise<never>(() => {})
})

export const sampleJobs = [appendJob, refuseJob, functionJob, fillJob, dieJob]
