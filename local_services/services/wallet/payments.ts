/*
 * Lets a signed-in user start a payment, find it again by key or id, and ask for its newest
 * status. The handlers pass the session's user id on to `payment.ts`, which holds the payments.
 * The payment that comes back goes through `describe`, so the routes answer in one shape.
 */
import { fields, oneOf, text, textOf, truth, uuid } from '../../frame/fields.ts'
import { readBody, readQuery, type Service } from '../../frame/service.ts'
import { createPayment, findPayment, type Payment, paymentWithKey } from './payment.ts'

/**
 * The whole body must fit this shape, but the handler uses just the key and the intent.
 */
const newPayment = fields({
  idempotencyKey: uuid,
  paymentIntent: textOf(1, 200),
  checkoutContext: fields({
    platform: oneOf('Android'),
    installation: fields({
      installationId: uuid,
      clientApp: text,
      platform: text,
      deviceName: text,
      osVersion: text,
    }),
    bazaarAvailability: oneOf('Available', 'NotInstalled', 'TemporarilyUnavailable', 'NotChecked'),
    requestFallback: truth,
  }),
})

/** Payments for the orders of all services. */
export const payments: Service = {
  path: '/wallet/api/v1',
  start(http, frame) {
    http.post('/Payments', frame.signedIn, (c) => {
      const { idempotencyKey, paymentIntent } = readBody(c, newPayment)
      const payment = createPayment(frame, c.var.session.userId, idempotencyKey, paymentIntent)
      return c.json({ ...describe(payment, c.req.url), checkout: { type: 'Redirect' } })
    })

    // Must stay above `/Payments/:id`, which would otherwise take `by-key` for an id.
    http.get('/Payments/by-key', frame.signedIn, (c) => {
      const { key } = readQuery(c, fields({ key: uuid }))
      const payment = paymentWithKey(frame, c.var.session.userId, key)
      // A key without a payment is a normal answer here: 204 with no body.
      return payment ? c.json(describe(payment, c.req.url)) : c.body(null, 204)
    })

    http.get('/Payments/:id', frame.signedIn, (c) =>
      c.json(describe(findPayment(frame, c.var.session.userId, c.req.param('id')), c.req.url)),
    )

    http.post('/Payments/:id/check-status', frame.signedIn, (c) => {
      const payment = findPayment(frame, c.var.session.userId, c.req.param('id'), { asksGateway: true })
      return c.json(describe(payment, c.req.url))
    })
  },
}

/**
 * The redirect link takes its origin from the request, so it leads to the host that the client has
 * reached.
 */
const describe = ({ id, token, status, amountRial, reference, source }: Payment, requestUrl: string) => ({
  paymentId: id,
  status,
  redirectUrl: new URL(`/wallet/api/v1/gateway/${token}`, requestUrl).href,
  amount: amountRial,
  refId: reference,
  nextCheckAtUtc: null,
  source,
})
