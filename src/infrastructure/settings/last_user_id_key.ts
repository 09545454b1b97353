/** A module of its own, so that the page's entry can read this preference before it loads the application. */
export const lastUserIdKey = 'last_user_id'
