/**
 * The prefix under which the secure storage keeps access tokens. This file imports nothing, because `main.ts` needs it
 * early.
 */
export const accessTokenPrefix = 'access_token_'
/** The prefix for the steps of a sign-in or a password recovery that a signed-out user has begun. */
export const signInStepPrefix = 'sign_in_'
