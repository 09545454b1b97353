/*
 * Signs a person in on a composed application, starts the workout services on it and stores
 * bodybuilding as the person's only cached workspace. Tests then put their questions to
 * repositories through `ask`, which runs them in the person's account. As with `signedInPhone`,
 * the globals have to lead to the local services beforehand.
 */
import { AccountContext } from '@/core/context/account_context'
import type { Result } from '@/core/errors/result'
import { WorkspaceSelectionRepository } from '@/domain/workspace/workspace_selection_repository'
import { readCachedWorkspace } from '@/infrastructure/workspace/cached_workspace_mapper'
import type { Key } from '@/platform/service_locator/service_locator'
import { bodybuilding } from '../../../local_services/people/sports'
import type { RunningLocalServices } from '../../../local_services/start_local_services'
import * as workout from '../workout/workout_services'
import { memoryDevice } from './memory_device'
import { signedInPhone } from './signed_in_phone'

/** A phone of somebody who trains or coaches bodybuilding at the local services. */
export async function trainingPhone(
  running: RunningLocalServices,
  person: { id: string; mobile: string },
  device = memoryDevice(),
) {
  const { services } = await signedInPhone(running, person, device)
  // The workout services are not part of what `signedInPhone` composes, so they have to begin
  // before a test asks for their repositories.
  await services.begin([workout])
  const workspace = readCachedWorkspace({ categoryId: bodybuilding.id, groupId: bodybuilding.group.id })
  // Stored under the person's id, so a second account on the same device does not get this
  // selection.
  await services.get(WorkspaceSelectionRepository).setCachedWorkspaces(person.id, [workspace])
  return {
    device,
    services,
    /** Returns what the repository answers for the person's account. Throws if that is a failure. */
    async ask<Repository, Answer>(
      key: Key<Repository>,
      question: (repository: Repository) => Promise<Result<Answer>>,
    ): Promise<Answer> {
      // The repository is looked up inside the callback, so the lookup already happens within the
      // account's context.
      const result = await AccountContext.run(person.id, () => question(services.get(key)))
      if (!result.ok) throw new Error(String(result.failure))
      return result.value
    },
  }
}
