import { valueOr } from '@/core/errors/result'
import type { ListedDraft, ProgramDraftRepository } from '@/domain/workout/programs/program_draft_repository'
import { Cubit } from '@/platform/state_holders/cubit'

/** What a coach has written and not saved. Each is here, also when its program is locked or gone. */
export class KeptDraftsCubit extends Cubit<readonly ListedDraft[]> {
  constructor(
    private readonly drafts: Pick<ProgramDraftRepository, 'list'>,
    private readonly categoryId: string,
  ) {
    super([])
  }

  readonly load = async (): Promise<void> => {
    const wanted = this.begin('load')
    const drafts = valueOr(await this.drafts.list(this.categoryId), this.state)
    if (wanted()) this.emit(drafts)
  }
}
