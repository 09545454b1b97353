/*
 * Shows a payment page for the token in the URL and carries out the button that the payer presses.
 * The button's name selects an entry of `ways`, which says how `settleAtGateway` ends the payment,
 * with what delays, and where the browser goes next. The page is drawn from the payment's status
 * and result, so once a result exists it offers no buttons.
 */
import { html } from 'hono/html'
import type { Service } from '../../frame/service.ts'
import { tellOfPayment } from '../fitness/news.ts'
import { isBeingPaid, type Payment, paymentAtGateway, settleAtGateway } from './payment.ts'

/**
 * In milliseconds. `leave` uses it to delay when the wallet service is told, `late` to delay the
 * outcome itself.
 */
const soon = 20_000

interface Way {
  readonly label: string
  readonly status: 'Paid' | 'Cancelled'
  readonly leadsBack: boolean
  /**
   * Takes its type from the fourth parameter of `settleAtGateway`, so the two cannot drift apart.
   */
  readonly delays?: Parameters<typeof settleAtGateway>[3]
}

/** What the payer can do on the page. Each way has a button. */
const ways: ReadonlyMap<string, Way> = new Map([
  ['pay', { label: 'پرداخت · Pay', status: 'Paid', leadsBack: true }],
  ['refuse', { label: 'انصراف · Refuse', status: 'Cancelled', leadsBack: true }],
  [
    'leave',
    {
      label: 'پرداخت بدون راه بازگشت · Pay, without a way back',
      status: 'Paid',
      leadsBack: false,
      delays: { tellsAfter: soon },
    },
  ],
  [
    'late',
    {
      label: 'پرداخت با تأیید پس از ۲۰ ثانیه · Pay, confirmed 20 seconds later',
      status: 'Paid',
      leadsBack: true,
      delays: { takes: soon },
    },
  ],
])

/**
 * Needs a text for each payment status, as `page` looks up whichever one applies.
 */
const results = {
  Paid: 'پرداخت شد · Paid',
  Cancelled: 'پرداخت نشد · Not paid',
  Failed: 'پرداخت ناموفق بود · Failed',
  Expired: 'مهلت پرداخت تمام شد · Expired',
  AwaitingGateway: 'در انتظار تأیید · Waiting for confirmation',
}

/** The simulated payment page of a bank. It needs no sign-in and, except for `leave`, leads back to the application. */
export const gateway: Service = {
  path: '/wallet/api/v1',
  start(http, frame) {
    http.get('/gateway/:token', (c) =>
      c.html(page(paymentAtGateway(frame, c.req.param('token')), frame.now())),
    )

    http.post('/gateway/:token/:way', (c) => {
      const payment = paymentAtGateway(frame, c.req.param('token'))
      const way = ways.get(c.req.param('way'))
      if (!way) return c.notFound()
      // Has to be read before settling, which changes this same object. Together with the check
      // below it announces a payment only on the press that pays it. After `leave` or `late` the
      // status is still `AwaitingGateway` here, so nothing is announced.
      const wasOpen = isBeingPaid(payment)
      settleAtGateway(frame, payment, way.status, way.delays)
      if (wasOpen && payment.status === 'Paid') tellOfPayment(frame, payment.orderId)
      // 303 makes the browser fetch the next page with GET, so reloading that page does not post
      // again.
      return c.redirect(way.leadsBack ? wayBack(payment) : `/wallet/api/v1/gateway/${payment.token}`, 303)
    })
  },
}

/**
 * The inner link is encoded so that its own `?` and `=` stay within the `link` parameter.
 */
const wayBack = ({ id }: Payment) => `/?link=${encodeURIComponent(`tavora://payments/return?payment=${id}`)}`

function page({ token, amountRial, status, result }: Payment, now: number) {
  // After `leave` or `late` the status still waits, but the existing result already hides the
  // buttons.
  const isOpen = status === 'AwaitingGateway' && !result
  // The page follows the gateway's time, not the wallet's: `leave` shows as paid at once, `late`
  // as waiting for 20 seconds.
  const outcome = result && result.at <= now ? result.status : status
  // Ten rials are one toman: 2,000,000 rials appear as 200,000.
  const amount = (language: string) => (amountRial / 10).toLocaleString(language)
  return html`<!doctype html>
    <html lang="fa" dir="rtl">
      <meta name="viewport" content="width=device-width" />
      <title>درگاه پرداخت آزمایشی</title>
      <style>
        body { margin: auto; max-width: 24rem; padding: 2rem 1.5rem; font: 1rem/2 system-ui; text-align: center;
          color-scheme: light dark }
        button, a { display: block; box-sizing: border-box; width: 100%; margin-top: .75rem; padding: .5rem;
          font: inherit; border: 1px solid; border-radius: .75rem; background: none; color: inherit;
          text-decoration: none }
        form:first-of-type button { background: #0a6b52; color: #fff }
      </style>
      <h1>درگاه پرداخت آزمایشی</h1>
      <p>${amount('fa')} تومان<br /><bdi>${amount('en')} toman</bdi></p>
      ${
        isOpen
          ? [...ways].map(
              ([way, { label }]) =>
                html`<form method="post" action="/wallet/api/v1/gateway/${token}/${way}">
                  <button>${label}</button>
                </form>`,
            )
          : html`<p role="status">${results[outcome]}</p>`
      }
    </html>`
}
