import { useTranslate } from '@/core/texts/translate'

interface PasswordOwnerProps {
  mobileNumber: string | undefined
  /** The password protects the backup of the account's key, not the account. */
  isForBackup?: boolean
}

/**
 * Tells the browser whose password the fields around it ask for. The browser stores passwords by user name. Without
 * one, it would take the passwords of all accounts for the same.
 */
export function PasswordOwner({ mobileNumber = '', isForBackup = false }: PasswordOwnerProps) {
  const translate = useTranslate()
  const name = isForBackup
    ? `${mobileNumber} ${translate.get('label.identity_backup_password')}`
    : mobileNumber
  return <input hidden readOnly autoComplete="username" value={name} />
}
