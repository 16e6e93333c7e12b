// The item downloaders, one a site. site_table.cpp says which links they get.
#pragma once

namespace vantorel {

class ItemDownload;

void ScrapeDalingItem(ItemDownload& item);
void ScrapeDangdangItem(ItemDownload& item);
void ScrapeHznzcnItem(ItemDownload& item);
void ScrapeJdAuctionItem(ItemDownload& item);
void ScrapeJuItem(ItemDownload& item);
void ScrapePinduoduoItem(ItemDownload& item);
void ScrapeVipItem(ItemDownload& item);

}  // namespace vantorel
