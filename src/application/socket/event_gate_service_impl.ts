import { Subject } from 'rxjs'
import { AccountContext } from '@/core/context/account_context'
import type { EventGateController, EventGateService, GateStateType } from './event_gate'

class AccountGate {
  readonly states = new Subject<GateStateType>()
  state: GateStateType = 'closed'
  /** The state that was reported, but not emitted yet; null if there is none. */
  next: GateStateType | null = null
}

export class EventGateServiceImpl implements EventGateService, EventGateController {
  private readonly gates = new Map<string, AccountGate>()

  get stateStream() {
    return this.gate().states.asObservable()
  }

  getState(): GateStateType {
    return this.gate().state
  }

  isOpen(): boolean {
    return this.getState() === 'open'
  }

  updateState(state: GateStateType): void {
    const gate = this.gate()
    const isDue = gate.next !== null
    gate.next = state
    if (isDue) return
    queueMicrotask(() => {
      gate.state = gate.next ?? gate.state
      gate.next = null
      gate.states.next(gate.state)
    })
  }

  private gate(): AccountGate {
    const accountId = AccountContext.currentId
    const gate = this.gates.get(accountId) ?? new AccountGate()
    this.gates.set(accountId, gate)
    return gate
  }
}
