// One step of a flow: the record as this user sees it, and the two decisions that are made on its page.
import { computed, shallowRef } from 'vue'
import { loadBuiltInDetail } from '@/engines/applications'
import { hasPassed, isCirculation, markOf, useRecomputedFlow, withStarter } from '@/engines/approval'
import { saveForm, useForm } from '@/engines/forms'
import { afterPaint, isOn, isSameData, textOf } from '@/lib'
import { useSubmit } from '@/saving'
import { companyApi, isRefusal, type ApprovalView, type RequestFailure } from '@/server'
import { onAppReturn, onOutdated, refuse, usePage } from '@/shell'
import { onLoadFailure, useMineStore } from '@/store'
import { useLoad } from '@/widgets'

const isOwnTurn = ({ base, config }: ApprovalView) => isOn(base.approve) && !isCirculation(config.app_type)

export function useApproval() {
  const { query, message: report, isOpen, close, closeSoon } = usePage('pages/home/examine')
  const { caller } = useMineStore()
  const { run_flow_id, run_flow_step_id } = query
  const step = { run_flow_id, run_flow_step_id, uid: caller.uid }
  const log = { data_id: query.id, run_flow_id, run_flow_step_id }

  const newFlow = useRecomputedFlow()
  const form = useForm({ checksChanges: true, refeFlowFun: newFlow.refeFlow })
  /** The record and its flow, as the server has last sent them. */
  const view = shallowRef<ApprovalView>()

  const fetchView = () => companyApi.api_companyApplication_approve(step, { noErrTip: true })

  function leave(failure: RequestFailure): void {
    // After a lost connection, nobody knows whether there is still something to decide.
    if (isRefusal(failure)) {
      report?.infoGenreChange?.()
      report?.infoReadChange?.()
    }
    close()
  }

  const load = useLoad(async () => {
    const [{ data: record }, detail] = await Promise.all([
      fetchView().catch(onLoadFailure(leave)),
      loadBuiltInDetail(query),
    ])
    if (!isOpen()) return undefined
    view.value = record
    const { ca_id = '', project_sn } = record.data.main
    form.load(withStarter(record), !isOn(record.base.approve))
    newFlow.setQuestion(
      { ...caller, ca_id, project_sn, flow_condition: form.conditions.value },
      !isCirculation(record.config.app_type),
    )
    void afterPaint().then(() => {
      report?.infoReadChange?.()
      if (!isOwnTurn(record)) report?.infoGenreChange?.()
    })
    return { detail }
  })

  const isDue = computed(() => !view.value || isOwnTurn(view.value))
  /** Nobody decides on a record that is not shown. */
  const canDecide = computed(() => load.state.value === 'ready' && isDue.value)

  /** The step no longer waits for this user. */
  const onDecided = () => report?.infoGenreChange?.()

  /** For a step that was decided after all, here or elsewhere, or whose record was withdrawn. Makes the form read-only. */
  function showDecided(decided: ApprovalView): void {
    view.value = decided
    form.load(decided, true)
    onDecided()
  }

  /** Reads the flow anew, and whether the step still waits for the user. Closes the page if the step is gone. */
  async function checkTurn(): Promise<void> {
    const answer = await fetchView().catch((failure: unknown) => {
      if (isRefusal(failure)) leave(failure)
      return undefined
    })
    if (!answer) return
    if (isOwnTurn(answer.data)) view.value = answer.data
    else showDecided(answer.data)
  }

  onOutdated(checkTurn)

  function refuseDecided(decided: ApprovalView) {
    showDecided(decided)
    return refuse('该步骤已无需您处理')
  }

  // Whoever waits for an approval may leave the page open, and look at it again after hours. An approver may have decided it at
  // a PC meanwhile.
  onAppReturn(async () => {
    if (!canDecide.value) return load.refresh()
    const { data } = await companyApi.api_companyApplication_approve(step)
    if (isOpen() && !busy.value && !isOwnTurn(data)) refuseDecided(data)
  })

  async function fetchPresent(): Promise<ApprovalView | undefined> {
    const { data: present } = await companyApi
      .api_companyApplication_approve(step)
      .catch((failure: unknown) => {
        // If the sender has changed the record, the flow has begun anew with a to-do of its own, and this step is gone.
        if (isRefusal(failure)) leave(failure)
        throw failure
      })
    if (!isOpen()) return undefined
    if (!isOwnTurn(present)) return refuseDecided(present)
    const shown = view.value
    view.value = present
    if (!load.data.value?.detail || isSameData(shown?.data, present.data)) return withStarter(present)
    // The detail of a built-in application still shows the old record, so everything is loaded anew.
    void load.startOver()
    return refuse('内容已有变动，请核对后再次通过')
  }

  const ownMarkIn = ({ flow }: ApprovalView) => markOf(caller.uid, run_flow_id, flow ?? [])

  const pass = (attr_info: string) =>
    saveForm(form, {
      is: 'step',
      fetchPresent,
      getRest: newFlow.flowForSave,
      async send({ fields, flow: new_flow }) {
        const table_field = fields.filter(({ status }) => isOn(status))
        const flows = new_flow?.length ? { flow: view.value?.flow ?? [], new_flow } : {}
        async function hasArrived() {
          const mark = ownMarkIn((await fetchView()).data)
          return mark !== undefined && hasPassed(mark)
        }
        const decision = { ...step, attr_info, table_field, ...flows }
        const answer = await companyApi.api_companyApplication_doApprove(decision, { hasArrived })
        onDecided()
        return answer
      },
      log,
    })

  /** Does not send the fields, so the user is asked before changed ones are lost. */
  async function defer(memo: string) {
    if (!(await form.mayBeLost())) return false
    const before = view.value && ownMarkIn(view.value)
    async function hasArrived() {
      const { data } = await fetchView()
      const mark = ownMarkIn(data)
      // What the user had decided earlier may have changed the mark just now.
      return isOwnTurn(data) && !isSameData(mark, before) && textOf(mark?.attr_info).includes(memo)
    }
    return companyApi.api_runFlow_defer({ run_flow_step_id, uid: caller.uid, memo }, { hasArrived })
  }

  // One guard for both decisions, held until the page has closed.
  const { busy, submit: decide } = useSubmit(async (decision: () => Promise<unknown>) => {
    if (await decision()) await closeSoon()
  })

  return {
    load,
    view,
    detail: computed(() => load.data.value?.detail),
    form,
    isDue,
    canDecide,
    busy,
    checkTurn,
    onDecided,
    confirmPass: (opinion: string) => decide(() => pass(opinion)),
    confirmDefer: (memo: string) => decide(() => defer(memo)),
  }
}
