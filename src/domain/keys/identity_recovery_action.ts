/** Open the backup of the present key, or give the account a new one and lose the old messages. */
export type IdentityRecoveryAction = 'recover' | 'reset'
