import { valueOr } from '@/core/errors/result'
import type { ListedDraft, ProgramDraftRepository } from '@/domain/workout/programs/program_draft_repository'
import { Cubit } from '@/platform/state_holders/cubit'

/** The drafts that a coach has not saved yet, even if their programs were locked or deleted. */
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
