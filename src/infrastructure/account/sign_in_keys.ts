/**
 * The prefix under which the secure storage keeps access tokens. This file imports nothing, because `main.ts` needs it
 * early.
 */
export const accessTokenPrefix = 'access_token_'
/** The prefix for the steps of an unfinished sign-in or password recovery. */
export const signInStepPrefix = 'sign_in_'
