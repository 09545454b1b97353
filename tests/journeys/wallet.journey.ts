/*
 * Takes one phone from sign-up to a withdrawal whose answer gets lost, then checks that the
 * service received the same request twice. The steps build on each other: the coach joins a sport,
 * proves her identity, adds and verifies a bank account, and only then withdraws. Faults are
 * ordered just before the withdrawal, so everything up to that point runs undisturbed. A restart
 * near the end shows that the phone still knows of the withdrawal.
 */
import { expect } from 'vitest'
import { openEarnings } from '../phone/open_wallet'
import type { Phone } from '../phone/phone'
import { signUp } from '../phone/sign_in'
import { journey } from './journey'

/** Joins a sport as a coach, with a discount that makes it free. */
async function beginToCoach(phone: Phone) {
  await phone.tap('label.mentor_workspace_entry')
  await phone.page.getByRole('checkbox', { name: 'یوگا' }).click()
  await phone.tap('label.continue')
  await phone.write('hediye', 'label.discount_code')
  // Goes on only once the price is free, because this journey has no payment step for the order.
  await phone.see('label.free')
  await phone.tap('label.continue')
  await phone.tap('label.create_workspace_request')
}

/** Orders a verification, pays for it at the gateway, and waits until it has succeeded. */
async function payAndVerify(phone: Phone) {
  await phone.tap('financial.begin_verification')
  // The pattern leaves the middle of the button's name open, so that it matches whatever stands
  // between the two words.
  await phone.page.getByRole('button', { name: /پرداخت .* و احراز/ }).tap()
  await phone.page.getByRole('button', { name: /· Pay$/ }).tap()
  await phone.see('commerce.payment.paid')
  await phone.tap('label.close')
  await phone.see('financial.status.Verified')
  await phone.tap('label.close')
  await phone.find('heading', 'financial.bank_accounts').waitFor()
}

journey(
  'a new coach proves her identity, and withdraws only once although the answer was lost',
  // Longer than usual, because both verifications take a while.
  { timeout: 240_000 },
  async ({ phone, services }) => {
    const { faults, received } = services.services
    await phone.open()
    await signUp(phone)
    await beginToCoach(phone)

    await openEarnings(phone)
    await phone.tap('earnings.my_bank_accounts')
    await phone.tap('financial.verification_step_identity')
    await phone.tap('financial.complete_identity')
    await phone.write('0070070075', 'financial.national_id')
    for (const part of ['day', 'month', 'year'] as const) {
      await phone.tap(`label.${part}`)
      // Confirms each picker without choosing, so the date consists of the values that are offered
      // at first.
      await phone.tap('label.confirm_selection')
    }
    await phone.tap('label.save')
    await phone.see('financial.begin_verification')
    // Leaves the page after saving and comes back, so that payAndVerify has to find its first
    // button on a newly opened page.
    await phone.back()
    await phone.tap('financial.verification_step_identity')
    await payAndVerify(phone)

    await phone.tap('financial.add_bank')
    await phone.write('بانک من', 'financial.bank_label')
    // The IBAN is written in small letters and in groups, so the journey goes on only if the form
    // accepts this spelling.
    await phone.write('ir41 0620 0000 0030 2120 4548 68', 'financial.iban')
    await phone.tap('label.save')
    await phone.tap('financial.status.Unverified')
    await payAndVerify(phone)

    await phone.back()
    await openEarnings(phone)
    await phone.tap('earnings.withdraw')
    await phone.write('500000', 'financial.amount_toman')
    await phone.tap('label.continue')
    phone.expectError('WalletFinance/withdrawals')
    // Both faults have to be in place before the confirming tap. The answers to two POST requests
    // get lost and the question by key is refused, so the phone cannot learn what became of the
    // withdrawal.
    faults.order({ method: 'POST', path: '*/WalletFinance/withdrawals', answer: 'lost', times: 2 })
    faults.order({ method: 'GET', path: '*/WalletFinance/withdrawals/by-key', answer: 'refused' })
    await phone.tap('financial.confirm')
    await phone.see('errors.network.unanswered')
    // Waits until the lock on withdrawals is released. A restart before that would leave it behind for two minutes.
    const done = { name: phone.words('financial.view_withdrawal'), disabled: false }
    await phone.page.getByRole('button', done).waitFor()

    await phone.restart()
    await openEarnings(phone)
    await phone.tap('earnings.withdraw')
    await phone.see('financial.withdrawal_recovered')
    await phone.tap('financial.view_withdrawal')
    await phone.see('۵۰۰٬۰۰۰ تومان')
    await phone.see('financial.cancel_withdrawal')
    const sent = received.find('POST', '*/WalletFinance/withdrawals').map(({ body }) => body)
    // Demands exactly two requests with equal bodies. A single request, a third one or a changed
    // body would each fail here.
    expect(sent).toEqual([sent[0], sent[0]])
  },
)
