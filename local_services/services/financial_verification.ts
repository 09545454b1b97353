import { randomBytes } from 'node:crypto'
import { digits, fields, oneOf, optional, text, textOf, uuid, wholeOf } from '../frame/fields.ts'
import { found, Refusal } from '../frame/refusal.ts'
import { readBody, readQuery, type Service } from '../frame/service.ts'
import { hasBirthDate } from './profile_information.ts'
import {
  addBank,
  type BankAccount,
  banksOf,
  changeBank,
  findBankVersion,
  isVerified,
  masked,
} from './verification/bank_account.ts'
import type { Identity } from './verification/identity.ts'
import {
  createInquiry,
  fees,
  type Inquiry,
  inquiriesOf,
  mayRetry,
  settledIdentityOf,
  statusOf,
} from './verification/inquiry.ts'
import { financePage } from './wallet/finance_page.ts'
import { authorizationsIn } from './wallet/withdrawal.ts'

const authorizationTime = 5 * 60_000

/** Verifies that a national ID and bank accounts belong to the user. Withdrawals require this. */
export const financialVerification: Service = {
  path: '/security/api/v1',
  start(http, frame) {
    const { accounts, signedIn, now } = frame
    const page = fields({ pageNumber: digits })
    const edit = { iban: text, label: textOf(1, 80) }

    const describeBank = (bank: BankAccount, identity: Identity) => ({
      id: bank.id,
      maskedIban: masked(bank.iban),
      label: bank.label,
      status: bank.archivedAt !== null ? 'Archived' : isVerified(bank, identity) ? 'Verified' : 'Unverified',
      version: bank.version,
      isArchived: bank.archivedAt !== null,
      isIbanLocked: bank.verifiedFor !== null,
      archivedAtUtc: bank.archivedAt && new Date(bank.archivedAt).toISOString(),
    })

    const describeInquiry = (inquiry: Inquiry) => {
      const status = statusOf(frame, inquiry)
      return {
        id: inquiry.id,
        kind: inquiry.kind,
        status,
        feeRial: fees[inquiry.kind],
        paymentIntent: status === 'AwaitingPayment' ? inquiry.paymentIntent : null,
        resultCode: inquiry.outcome,
        identityVersion: inquiry.identityVersion,
        bankVersion: inquiry.bankVersion,
        bankAccountId: inquiry.bankAccountId,
        retryVersion: mayRetry(frame, inquiry) ? '1' : null,
      }
    }

    http.get('/FinancialVerification', signedIn, (c) => {
      const { userId } = c.var.session
      const { nationalId, version, verifiedAt } = settledIdentityOf(frame, userId)
      return c.json({
        enabled: true,
        isVerified: verifiedAt !== null,
        hasBirthDate: hasBirthDate(frame.state, userId),
        identityFeeRial: fees.Identity,
        bankAccountFeeRial: fees.BankAccount,
        maskedNationalId: nationalId && masked(nationalId),
        maskedMobile: masked(accounts.get(userId).mobile),
        verifiedAtUtc: verifiedAt && new Date(verifiedAt).toISOString(),
        version,
      })
    })

    http.get('/FinancialVerification/identity/history', signedIn, (c) => {
      const { pageNumber } = readQuery(c, page)
      const { former } = settledIdentityOf(frame, c.var.session.userId)
      const shown = former.map(({ id, nationalId, reason, archivedAt }) => ({
        id,
        maskedNationalId: masked(nationalId),
        reason,
        archivedAtUtc: new Date(archivedAt).toISOString(),
      }))
      return c.json(financePage(shown, pageNumber))
    })

    http.get('/FinancialVerification/bank-accounts', signedIn, (c) => {
      const { userId } = c.var.session
      const identity = settledIdentityOf(frame, userId)
      const open = banksOf(frame, userId).filter(({ archivedAt }) => archivedAt === null)
      return c.json(open.map((bank) => describeBank(bank, identity)))
    })

    http.get('/FinancialVerification/bank-accounts/archived', signedIn, (c) => {
      const { pageNumber } = readQuery(c, page)
      const { userId } = c.var.session
      const identity = settledIdentityOf(frame, userId)
      const archived = banksOf(frame, userId).filter(({ archivedAt }) => archivedAt !== null)
      return c.json(
        financePage(
          archived.map((bank) => describeBank(bank, identity)),
          pageNumber,
        ),
      )
    })

    http.post('/FinancialVerification/bank-accounts', signedIn, (c) => {
      const { iban, label } = readBody(c, fields(edit))
      addBank(frame, c.var.session.userId, iban, label)
      return c.body(null, 204)
    })

    http.put('/FinancialVerification/bank-accounts/:id', signedIn, (c) => {
      const { iban, label, version } = readBody(c, fields({ ...edit, version: wholeOf(1) }))
      const { userId } = c.var.session
      changeBank(frame, findBankVersion(frame, userId, c.req.param('id'), version), iban, label)
      return c.body(null, 204)
    })

    http.delete('/FinancialVerification/bank-accounts/:id', signedIn, (c) => {
      const { version } = readQuery(c, fields({ version: digits }))
      const bank = findBankVersion(frame, c.var.session.userId, c.req.param('id'), version)
      bank.archivedAt = now()
      return c.body(null, 204)
    })

    http.get('/FinancialVerification/requests', signedIn, (c) =>
      c.json(inquiriesOf(frame, c.var.session.userId).map(describeInquiry)),
    )

    http.get('/FinancialVerification/requests/by-key', signedIn, (c) => {
      const { key } = readQuery(c, fields({ key: uuid }))
      const inquiry = inquiriesOf(frame, c.var.session.userId).find((one) => one.key === key)
      return c.json(inquiry ? describeInquiry(inquiry) : null)
    })

    http.post('/FinancialVerification/requests', signedIn, (c) => {
      const { userId } = c.var.session
      const { idempotencyKey, kind, bankAccountId, identityVersion, bankVersion } = readBody(
        c,
        fields({
          kind: oneOf('Identity', 'BankAccount'),
          idempotencyKey: uuid,
          bankAccountId: optional(uuid),
          identityVersion: optional(wholeOf(1)),
          bankVersion: optional(wholeOf(1)),
        }),
      )
      const identity = settledIdentityOf(frame, userId)
      const wanted = {
        key: idempotencyKey,
        kind,
        bankAccountId: bankAccountId ?? null,
        identityVersion: identityVersion ?? identity.version,
        bankVersion: bankVersion ?? 0,
      }
      if (!inquiriesOf(frame, userId).some(({ key }) => key === idempotencyKey)) {
        if (identity.nationalId === null) throw new Refusal('financial_invalid_national_id', 422)
        if (wanted.identityVersion !== identity.version)
          throw new Refusal('financial_identity_version_conflict', 409)
        if (kind === 'BankAccount') {
          if (identity.verifiedAt === null) throw new Refusal('financial_identity_required', 422)
          if (!hasBirthDate(frame.state, userId)) throw new Refusal('financial_birth_date_required', 422)
          findBankVersion(frame, userId, bankAccountId ?? '', bankVersion ?? 0)
        }
      }
      return c.json(describeInquiry(createInquiry(frame, userId, wanted)))
    })

    http.post('/FinancialVerification/requests/:id/retry', signedIn, (c) => {
      readBody(c, fields({ version: oneOf('1') }))
      const id = c.req.param('id')
      const inquiry = found(inquiriesOf(frame, c.var.session.userId).find((one) => one.id === id))
      if (!mayRetry(frame, inquiry)) throw new Refusal('financial_verification_in_progress', 409)
      inquiry.retriedAt = now()
      return c.body(null, 204)
    })

    http.post('/FinancialVerification/withdrawal-authorization', signedIn, (c) => {
      const { userId } = c.var.session
      const { bankAccountId, bankVersion, amountRial, idempotencyKey } = readBody(
        c,
        fields({
          bankAccountId: uuid,
          amountRial: wholeOf(1, Number.MAX_SAFE_INTEGER),
          idempotencyKey: uuid,
          bankVersion: wholeOf(1),
        }),
      )
      const identity = settledIdentityOf(frame, userId)
      if (identity.verifiedAt === null) throw new Refusal('financial_verification_required', 422)
      const bank = findBankVersion(frame, userId, bankAccountId, bankVersion)
      if (!isVerified(bank, identity)) throw new Refusal('financial_account_not_eligible', 422)
      const authorization = randomBytes(48).toString('base64url')
      authorizationsIn(frame.state).set(authorization, {
        userId,
        bankAccountId,
        maskedIban: masked(bank.iban),
        amountRial,
        key: idempotencyKey,
        expiresAt: now() + authorizationTime,
      })
      return c.json({ authorization, bankAccountId, bankVersion })
    })
  },
}
