/** A request between services of one account, mostly to its socket, told on the `ApplicationEventStream`. */
export abstract class ApplicationEvent {
  constructor(readonly accountId: string) {}
}
