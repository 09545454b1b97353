import type { AuthStateManager } from '@/application/account/auth_state_manager'
import type { DomainEventPublisher } from '@/application/events/domain_event_publisher'
import type { Guard } from '@/core/errors/guard'
import type { AccountTurns } from './account_turns'
import type { ChatQuestions } from './chat_questions'
import type { EventGateService } from './event_gate'

export interface SyncServices {
  readonly questions: ChatQuestions
  readonly turns: AccountTurns
  readonly events: DomainEventPublisher
  readonly accounts: Pick<AuthStateManager, 'captureSession'>
  readonly gate: EventGateService
  readonly guard: Guard
}
