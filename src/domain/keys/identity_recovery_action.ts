/**
 * `recover` restores the key from its backup. `reset` creates a new key; old messages that this device cannot decrypt
 * are lost.
 */
export type IdentityRecoveryAction = 'recover' | 'reset'
