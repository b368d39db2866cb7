import { change, get, write } from '../bindings'
import type {
  ApplicationSubmitBody,
  Classification,
  DetailRecord,
  DictItem,
  EitherKey,
  PageQuery,
  PoolEdit,
  PoolEntry,
  PoolFilter,
  PoolGroup,
  PoolPage,
  PoolType,
  RecordKey,
  RecordList,
  RecordListQuery,
} from '../types'

/** Business plans and invoice pools. */
export const operatePlanPoolApi = {
  getOperatePlanList: get<RecordListQuery & { page_size: number }, RecordList>('/application/operate_plan/lists', 'loading'),
  getOperatePlanDetail: get<EitherKey, DetailRecord>('/application/operate_plan/item', 'loading'),
  saveOperatePlan: write<ApplicationSubmitBody>('/application/operate_plan/save', 'loading'),
  deleteOperatePlan: change<Omit<RecordKey, 'id'> & { ids: string }>('/application/operate_plan/del', 'loading'),
  getRelationSelectData: get<Record<string, unknown>, (string | DictItem)[]>('/api/relation/select', 'loading'),
  postTicketPoolData: write<{ file_url: string[]; pool_type: PoolType; ca_id: string }>('/application/ticket/pool', 'loading', 'restoast'),
  getTicketPoolListData: get<PoolFilter & PageQuery & { name: string }, PoolPage>('/application/ticket/pool_list', 'loading'),
  getTicketPoolGroupData: get<PoolFilter & Partial<PageQuery>, PoolGroup[] | PoolPage>('/application/ticket/pool_group', 'loading'),
  getTicketPoolDetailData: get<{ id: string }, PoolEntry>('/application/ticket/pool_detail', 'loading'),
  postTicketPoolEditData: write<PoolEdit>('/application/ticket/pool_edit', 'loading', 'restoast'),
  postTicketPoolClassifyData: write<Classification>('/application/ticket/pool_classify', 'loading', 'restoast'),
}
