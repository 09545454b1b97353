/** Stands alone, so that the page's entry can look there before it has loaded anything else. */
export const lastUserIdKey = 'last_user_id'
