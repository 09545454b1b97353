/** A prefix in the secure storage. This file imports nothing, because `main.ts` needs it early. */
export const accessTokenPrefix = 'access_token_'
/** The prefix for the steps of a sign-in or a password recovery that a signed-out user has begun. */
export const signInStepPrefix = 'sign_in_'
