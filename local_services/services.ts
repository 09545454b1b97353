import type { Service } from './frame/service.ts'
import { accountDeletion } from './services/account_deletion.ts'
import { announcements } from './services/announcements.ts'
import { actions } from './services/chat/actions.ts'
import { blocks } from './services/chat/blocks.ts'
import { catchingUp } from './services/chat/catching_up.ts'
import { changes } from './services/chat/changes.ts'
import { history } from './services/chat/history.ts'
import { inbox } from './services/chat/inbox.ts'
import { ordinaryDelivery } from './services/chat/ordinary_delivery.ts'
import { pendingStatus } from './services/chat/pending_status.ts'
import { presence } from './services/chat/presence.ts'
import { quotas } from './services/chat/quotas.ts'
import { receipts } from './services/chat/receipts.ts'
import { sending } from './services/chat/sending.ts'
import { systemMessages } from './services/chat/system_messages.ts'
import { clientErrors } from './services/client_errors.ts'
import { deviceSessions } from './services/device_sessions.ts'
import { fileAccessTokens } from './services/file_access_tokens.ts'
import { files } from './services/files.ts'
import { financialVerification } from './services/financial_verification.ts'
import { assignments } from './services/fitness/assignments.ts'
import { athleteSearch, athletes } from './services/fitness/athletes.ts'
import { bodyMeasurements } from './services/fitness/body_measurements.ts'
import { dashboards } from './services/fitness/dashboards.ts'
import { movements } from './services/fitness/movements.ts'
import { oneRepMaxes } from './services/fitness/one_rep_maxes.ts'
import { orders } from './services/fitness/orders.ts'
import { programs } from './services/fitness/programs.ts'
import { relationshipRequests } from './services/fitness/relationship_requests.ts'
import { runs } from './services/fitness/runs.ts'
import { sportsProfiles, sportsWorkspaces } from './services/fitness/sports_profiles.ts'
import { geography } from './services/geography.ts'
import { help } from './services/help.ts'
import { identities } from './services/identities.ts'
import { passwordRecovery } from './services/password_recovery.ts'
import { peopleSearch } from './services/people_search.ts'
import { phoneChange } from './services/phone_change.ts'
import { profileInformation } from './services/profile_information.ts'
import { profiles } from './services/profiles.ts'
import { publicIdentities } from './services/public_identities.ts'
import { publicImages } from './services/public_images.ts'
import { pushDevices } from './services/push_devices.ts'
import { releases } from './services/releases.ts'
import { reportEvidence } from './services/report_evidence.ts'
import { signIn } from './services/sign_in.ts'
import { twoStepVerification } from './services/two_step_verification.ts'
import { gateway } from './services/wallet/gateway.ts'
import { payments } from './services/wallet/payments.ts'
import { walletFinance } from './services/wallet/wallet_finance.ts'
import { catalogue } from './services/workspace/catalogue.ts'
import { memberships } from './services/workspace/memberships.ts'
import { ordering } from './services/workspace/ordering.ts'
import { workspaceOrders } from './services/workspace/workspace_orders.ts'

/** Every service that runs. A new one is a file in `services/` and a line here. */
export const services: Service[] = [
  accountDeletion,
  actions,
  announcements,
  assignments,
  athleteSearch,
  athletes,
  blocks,
  bodyMeasurements,
  catalogue,
  catchingUp,
  changes,
  clientErrors,
  dashboards,
  deviceSessions,
  fileAccessTokens,
  files,
  financialVerification,
  gateway,
  geography,
  help,
  history,
  identities,
  inbox,
  memberships,
  movements,
  oneRepMaxes,
  ordering,
  orders,
  ordinaryDelivery,
  passwordRecovery,
  payments,
  pendingStatus,
  peopleSearch,
  phoneChange,
  presence,
  profileInformation,
  profiles,
  programs,
  publicIdentities,
  publicImages,
  pushDevices,
  quotas,
  receipts,
  relationshipRequests,
  releases,
  reportEvidence,
  runs,
  sending,
  signIn,
  sportsProfiles,
  sportsWorkspaces,
  systemMessages,
  twoStepVerification,
  walletFinance,
  workspaceOrders,
]
