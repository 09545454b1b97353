import { expect, it, vi } from 'vitest'
import { Bloc, type EventFlow } from './bloc'

class Work {
  constructor(
    readonly name: string,
    readonly ms: number,
  ) {}
}

class WorkBloc extends Bloc<Work, readonly string[]> {
  constructor(flow?: EventFlow) {
    super([])
    this.on(
      Work,
      async ({ name, ms }) => {
        if (name === 'broken') throw new Error('broken work')
        this.emit([...this.state, `${name}…`])
        await new Promise((resolve) => setTimeout(resolve, ms))
        this.emit([...this.state, name])
      },
      { flow },
    )
  }
}

it.each<[flow: EventFlow | undefined, states: string[]]>([
  [undefined, ['a…', 'b…', 'b', 'a']],
  ['sequential', ['a…', 'a', 'b…', 'b']],
  ['droppable', ['a…', 'a']],
])('handles events %s', async (flow, states) => {
  const bloc = new WorkBloc(flow)
  bloc.add(new Work('a', 60))
  bloc.add(new Work('b', 0))
  await new Promise((resolve) => setTimeout(resolve, 200))
  expect(bloc.state).toEqual(states)
})

it('reports the error of a handler, and handles the next events', async () => {
  const reported = vi.fn()
  addEventListener('unhandledrejection', (event) => {
    event.preventDefault()
    reported(event.reason.message)
  })
  const bloc = new WorkBloc()
  bloc.add(new Work('broken', 0))
  await vi.waitFor(() => expect(reported).toHaveBeenCalledExactlyOnceWith('broken work'))
  bloc.add(new Work('a', 0))
  expect(bloc.state).toEqual(['a…'])
  bloc.close()
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(bloc.state).toEqual(['a…'])
})
