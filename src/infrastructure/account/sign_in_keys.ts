/** In the secure storage. They stand alone, so that the page's entry can look there before it has loaded anything else. */
export const accessTokenPrefix = 'access_token_'
/** What somebody who is not signed in yet has begun. */
export const signInStepPrefix = 'sign_in_'
