import { outside } from '../bindings'
import type {
  Complaint,
  DictItem,
  DictQuery,
  ListPage,
  OutsideFile,
  OutsideKey,
  OutsideReply,
  RecordViewH5,
  Shipment,
  ShipmentEntry,
  ShipmentSave,
  StoredFile,
  SupplyOrder,
} from '../types'

/** What the pages for people without an account ask. The company comes from the record that their link names. */
export const outsiderRequests = {
  fetchComplaint: outside<OutsideKey, RecordViewH5<Complaint>>('ask', '/api/companyApplicationH5/edit', 'typeRequest', 'showLoading'),
  saveReply: outside<OutsideReply>('change', '/application/reply/save', 'showLoading'),
  registerFile: outside<OutsideFile, StoredFile>('ask', '/oss/file_out/save'),
  removeFile: outside<{ id: string; company_id: string }>('ask', '/oss/file_out/del', 'showLoading', 'successTip'),

  fetchOrder: outside<OutsideKey, RecordViewH5<SupplyOrder>>('ask', '/api/companyApplicationH5/edit', 'typeRequest', 'showLoading'),
  fetchShipments: outside<{ link_id: string; page: number }, ListPage<ShipmentEntry>>('get', '/application/supply/list', 'showLoading'),
  fetchShipment: outside<{ id: string }, Shipment>('get', '/application/supply/edit', 'showLoading'),
  saveShipment: outside<ShipmentSave>('write', '/application/supply/save', 'showLoading', 'successTip'),
  api_dict_h5_list: outside<DictQuery & { company_id: string }, DictItem[]>('get', '/api/dict_h5/list', 'typeRequest', 'showLoading'),
}
