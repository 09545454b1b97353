/*
 * Answers a signed-in user's questions about earnings, sales, transactions and withdrawals, and
 * takes requests to create or cancel a withdrawal. Amounts and statuses are derived from the
 * sales, the withdrawals and the clock at each request, so the same withdrawal can read
 * differently a minute later. Creation is left to `createWithdrawal` with its checks, while
 * cancelling is decided here. Lists are filtered first and then cut into pages by `financePage`.
 */
import { digits, fields, moment, oneOf, optional, text, textOf, uuid, wholeOf } from '../../frame/fields.ts'
import { Refusal } from '../../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../../frame/service.ts'
import { activitiesOf } from './activity.ts'
import { financePage } from './finance_page.ts'
import { paymentOf } from './payment.ts'
import { availableOf, commissionOf, pendingOf, salesOf } from './sale.ts'
import {
  auditOf,
  createWithdrawal,
  findWithdrawal,
  isActive,
  limits,
  statusOf,
  sumOf,
  type Withdrawal,
  withdrawalsOf,
} from './withdrawal.ts'

/**
 * The query must name a page size of 20; the handlers do not pass it on.
 */
const paged = { pageNumber: digits, pageSize: oneOf('20') }

/** Earnings, withdrawals, and the list of all transactions. */
export const walletFinance: Service = {
  path: '/wallet/api/v1',
  start(http, frame) {
    const { signedIn, now } = frame

    const describe = (withdrawal: Withdrawal) => {
      const status = statusOf(frame, withdrawal)
      // The status doubles as the version that a client sends back to cancel. The bank reference
      // exists only once the withdrawal is completed, and consists of the first 14 digits of its
      // id, without letters and hyphens.
      return {
        id: withdrawal.id,
        status,
        version: status,
        maskedIban: withdrawal.maskedIban,
        bankAccountId: withdrawal.bankAccountId,
        amountRial: withdrawal.amountRial,
        createdAtUtc: new Date(withdrawal.createdAt).toISOString(),
        bankReference: status === 'Completed' ? withdrawal.id.replace(/\D/g, '').slice(0, 14) : null,
        audit: auditOf(frame, withdrawal).map(({ action, at }) => ({
          action,
          occurredAtUtc: new Date(at).toISOString(),
        })),
      }
    }

    http.get('/Earnings', signedIn, (c) => {
      const { userId } = c.var.session
      const withdrawn = sumOf(frame, userId)
      const pendingRial = pendingOf(frame, userId)
      const released = availableOf(frame, userId)
      // `withdrawn.all` includes active withdrawals, so their money is no longer available before
      // it is paid. With 400,000,000 released, 205,000,000 completed and 50,000,000 active, this
      // gives 145,000,000 available, 50,000,000 reserved and 205,000,000 paid. The recorded total
      // ignores withdrawals.
      return c.json({
        pendingRial,
        availableRial: released - withdrawn.all,
        reservedRial: withdrawn.active,
        paidRial: withdrawn.all - withdrawn.active,
        debtRial: 0,
        totalRecordedRial: released + pendingRial,
      })
    })

    http.get('/Earnings/sales', signedIn, (c) => {
      const { pageNumber, categoryId } = readQuery(c, fields({ ...paged, categoryId: optional(uuid) }))
      const sales = salesOf(frame, c.var.session.userId)
        .filter((sale) => categoryId === undefined || sale.categoryId === categoryId)
        .map((sale) => {
          const netRial = sale.grossRial - commissionOf(sale)
          // The whole net amount is either pending or available. Withdrawals are not assigned to
          // single sales, so the reserved and paid amounts stay 0 here.
          const isReleased = sale.releasedAt <= now()
          return {
            orderId: sale.orderId,
            categoryId: sale.categoryId,
            assignmentId: sale.assignmentId,
            grossRial: sale.grossRial,
            commissionRial: commissionOf(sale),
            netRial,
            pendingRial: isReleased ? 0 : netRial,
            availableRial: isReleased ? netRial : 0,
            reservedRial: 0,
            paidRial: 0,
            reversedRial: 0,
            createdAtUtc: new Date(sale.soldAt).toISOString(),
            holdReason: null,
          }
        })
      return c.json(financePage(sales, pageNumber))
    })

    http.get('/WalletFinance/activities', signedIn, (c) => {
      const { pageNumber, kind, status, search, from, to, minimum, maximum } = readQuery(
        c,
        fields({
          ...paged,
          kind: optional(oneOf('TopUp', 'Purchase', 'VerificationFee', 'Refund', 'Withdrawal', 'Sale')),
          status: optional(
            oneOf('Pending', 'Completed', 'Failed', 'Cancelled', 'RequiresReview', 'Refunded'),
          ),
          search: optional(textOf(1, 100)),
          from: optional(moment),
          to: optional(moment),
          minimum: optional(digits),
          maximum: optional(digits),
        }),
      )
      // A filter that is not given lets everything pass. `from` is inclusive and `to` exclusive,
      // so adjoining periods share no entry, while both amount limits are inclusive. A search
      // drops entries without a reference.
      const wanted = activitiesOf(frame, c.var.session.userId).filter(
        (one) =>
          (kind === undefined || one.kind === kind) &&
          (status === undefined || one.status === status) &&
          (search === undefined || one.reference?.includes(search)) &&
          (from === undefined || one.at >= Date.parse(from)) &&
          (to === undefined || one.at < Date.parse(to)) &&
          one.amountRial >= (minimum ?? 0) &&
          one.amountRial <= (maximum ?? Number.POSITIVE_INFINITY),
      )
      const shown = wanted.map(({ at, ...one }) => ({ ...one, createdAtUtc: new Date(at).toISOString() }))
      return c.json(financePage(shown, pageNumber))
    })

    http.get('/WalletFinance/verification-fees/:requestId', signedIn, (c) => {
      const requestId = c.req.param('requestId')
      const payment = paymentOf(frame, requestId)
      // A payment of another user gives null, just like one that is unpaid or does not exist.
      const isPaid = payment?.status === 'Paid' && payment.userId === c.var.session.userId
      return c.json(isPaid ? { requestId, status: 'Paid' } : null)
    })

    http.get('/WalletFinance/policy', signedIn, (c) => {
      // One result is enough, because `createWithdrawal` refuses a new withdrawal while another is
      // active.
      const active = withdrawalsOf(frame, c.var.session.userId).find((one) => isActive(frame, one))
      return c.json({
        enabled: true,
        minimumWithdrawalRial: limits.least,
        maximumWithdrawalRial: limits.most,
        activeWithdrawalId: active?.id ?? null,
      })
    })

    http.get('/WalletFinance/withdrawals/by-key', signedIn, (c) => {
      const { key } = readQuery(c, fields({ key: uuid }))
      // An unknown key gives null instead of a refusal.
      const withdrawal = withdrawalsOf(frame, c.var.session.userId).find((one) => one.key === key)
      return c.json(withdrawal ? describe(withdrawal) : null)
    })

    http.get('/WalletFinance/withdrawals/:id', signedIn, (c) =>
      c.json(describe(findWithdrawal(frame, c.var.session.userId, c.req.param('id')))),
    )

    http.post('/WalletFinance/withdrawals', signedIn, (c) => {
      // The amount only has to be a positive whole number here; `createWithdrawal` applies the
      // limits of the policy.
      const { idempotencyKey: key, ...wanted } = readBody(
        c,
        fields({
          authorization: text,
          idempotencyKey: uuid,
          amountRial: wholeOf(1, Number.MAX_SAFE_INTEGER),
        }),
      )
      return c.json(describe(createWithdrawal(frame, c.var.session.userId, { ...wanted, key })))
    })

    http.post('/WalletFinance/withdrawals/:id/cancel', signedIn, (c) => {
      const { version } = readBody(c, fields({ version: text }))
      const withdrawal = findWithdrawal(frame, c.var.session.userId, c.req.param('id'))
      // Comes before the version check, so a repeated cancellation succeeds and keeps the first
      // time.
      if (withdrawal.cancelledAt !== null) return c.body(null, 204)
      // Both the current status and the one that the client last saw must be 'Requested'. Three
      // minutes after its creation a withdrawal is approved, and cancelling it gives a conflict.
      if (statusOf(frame, withdrawal) !== 'Requested' || version !== 'Requested')
        throw new Refusal('errors.conflict', 409)
      // This time is all that a cancellation changes: `statusOf` derives 'Cancelled' from it, and
      // `sumOf` stops counting the amount.
      withdrawal.cancelledAt = now()
      return c.body(null, 204)
    })
  },
}
