/** In the secure storage. They stand alone, so that the page's entry can look there before it has loaded anything else. */
export const accessTokenPrefix = 'access_token_'
export const requestedCodeKey = 'sign_in_requested_code'
