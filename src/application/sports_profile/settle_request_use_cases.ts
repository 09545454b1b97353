/*
 * Settles a relationship request by accepting, rejecting or cancelling it, and tells a finished
 * request from one that was handled before or is blocked. Accepting reads the status first, sends
 * the acceptance, and reads the status a second time only when the failure leaves the result in
 * doubt. Declining sends the answer at once and reads the status only after a failure. A status
 * counts only if its ids match the request; otherwise a failure goes back. settleRequestsOf puts
 * both ways behind one function that is bound to an account id.
 */
import { NetworkFailure, ServerFailure, ValidationFailure } from '@/core/errors/failure'
import { failed, type Result, success } from '@/core/errors/result'
import { AccountUseCase } from '@/core/use_cases/account_use_case'
import { isTaken, type RequestAcceptanceStatus } from '@/domain/sports_profile/relationship_request'
import type { WorkspaceProfileRepository } from '@/domain/sports_profile/workspace_profile_repository'

export type RequestSettlement =
  | { readonly outcome: 'done' }
  /** The request was answered or withdrawn before. */
  | { readonly outcome: 'alreadyHandled' }
  /** The athlete has a coach. */
  | { readonly outcome: 'blocked'; readonly status: RequestAcceptanceStatus }

/** Users accept or reject the requests of others, and cancel their own. */
export type RequestAnswer = 'accepted' | 'rejected' | 'cancelled'

interface AcceptParams {
  requestId: string
  categoryId: string
  /** Whether anybody still waits for the result. */
  isCurrent: () => boolean
}

const done: Result<RequestSettlement> = success({ outcome: 'done' })
const alreadyHandled: Result<RequestSettlement> = success({ outcome: 'alreadyHandled' })
const cancelled = () => failed(new NetworkFailure('errors.network.cancelled'))

/**
 * After a failure with one of these keys the status is read again, so that the caller can get
 * 'blocked' with the present status instead of the bare failure.
 */
const obstacleKeys: readonly string[] = [
  'sports.relationship.active_coach_exists',
  'sports.relationship.active_pair_exists',
]

/** Accepts a request, unless the athlete already has a coach or a required membership is missing, for example. */
export class AcceptWorkspaceRelationshipRequestUseCase extends AccountUseCase<
  RequestSettlement,
  AcceptParams
> {
  constructor(
    private readonly profiles: Pick<
      WorkspaceProfileRepository,
      'getRequestAcceptanceStatus' | 'acceptRequest'
    >,
  ) {
    super()
  }

  protected async execute({
    requestId,
    categoryId,
    isCurrent,
  }: AcceptParams): Promise<Result<RequestSettlement>> {
    if (!isCurrent()) return cancelled()
    const before = await this.profiles.getRequestAcceptanceStatus(requestId)
    if (!isCurrent()) return cancelled()
    if (!before.ok) return before
    const { value: status } = before
    // An empty studentId is refused here because the second read is compared with this one to make
    // sure that both speak of the same athlete.
    const isMeant =
      status.requestId === requestId && status.categoryId === categoryId && status.studentId !== ''
    if (!isMeant || status.status === 'unavailable') return failed(new ServerFailure())
    // 'unavailable' has to be sorted out before this line, or it would pass for a request that was
    // already handled.
    if (status.status !== 'pending') return alreadyHandled
    // Comes before the check of canAccept, so a taken athlete is reported as blocked and not as a
    // missing subscription.
    if (isTaken(status)) return success({ outcome: 'blocked', status })
    if (!status.canAccept) return failed(new ValidationFailure('sports.relationship.subscription_required'))

    const accepted = await this.profiles.acceptRequest(requestId, categoryId)
    // The acceptance has been sent by now: a cancelled result here does not mean that the request
    // is still open.
    if (!isCurrent()) return cancelled()
    if (accepted.ok) return done
    const { failure } = accepted
    // The service may have accepted the request although a gateway has answered with an error.
    const isLost = failure instanceof NetworkFailure || failure instanceof ServerFailure
    if (!isLost && !obstacleKeys.includes(failure.messageKey)) return accepted
    const after = await this.profiles.getRequestAcceptanceStatus(requestId)
    if (!isCurrent()) return cancelled()
    const isSame =
      after.ok &&
      after.value.requestId === requestId &&
      after.value.categoryId === categoryId &&
      after.value.studentId === status.studentId
    if (!isSame) return accepted
    // Example: acceptRequest ends in a NetworkFailure, the second read says 'accepted', and the
    // result is done. After an obstacle key the same status is not taken as success.
    if (isLost && after.value.status === 'accepted') return done
    return isTaken(after.value) ? success({ outcome: 'blocked', status: after.value }) : accepted
  }
}

interface DeclineParams {
  requestId: string
  answer: Exclude<RequestAnswer, 'accepted'>
}

/** Rejects or cancels a request. */
export class DeclineWorkspaceRelationshipRequestUseCase extends AccountUseCase<
  RequestSettlement,
  DeclineParams
> {
  constructor(
    private readonly profiles: Pick<
      WorkspaceProfileRepository,
      'getRequestAcceptanceStatus' | 'rejectRequest' | 'cancelRequest'
    >,
  ) {
    super()
  }

  protected async execute({ requestId, answer }: DeclineParams): Promise<Result<RequestSettlement>> {
    const declined = await (answer === 'rejected'
      ? this.profiles.rejectRequest(requestId)
      : this.profiles.cancelRequest(requestId))
    if (declined.ok) return done
    // The answer may have been lost, or the other side may have settled the request first.
    const after = await this.profiles.getRequestAcceptanceStatus(requestId)
    if (!after.ok || after.value.requestId !== requestId) return declined
    const { status } = after.value
    // Example for the answer 'rejected': a status of 'rejected' gives done, 'cancelled' gives
    // alreadyHandled, and 'pending' gives back the first failure.
    if (status === answer) return done
    return status === 'accepted' || status === 'rejected' || status === 'cancelled'
      ? alreadyHandled
      : declined
  }
}

/** Gives any of the three answers, for one account. */
export type SettleRequest = (
  request: AcceptParams & { answer: RequestAnswer },
) => Promise<Result<RequestSettlement>>

/**
 * Both use cases are made once and serve every call of the returned function; another account
 * needs a function of its own.
 */
export function settleRequestsOf(accountId: string, profiles: WorkspaceProfileRepository): SettleRequest {
  const accepting = new AcceptWorkspaceRelationshipRequestUseCase(profiles)
  const declining = new DeclineWorkspaceRelationshipRequestUseCase(profiles)
  return ({ answer, ...request }) =>
    answer === 'accepted'
      ? accepting.call(accountId, request)
      : declining.call(accountId, { ...request, answer })
}
